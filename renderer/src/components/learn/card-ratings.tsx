import { Lozenge } from "~/components/lozenge.tsx";
import { CARD_RATINGS, type CardRating } from "~/lib/learn/card-ratings.ts";

interface CardRatingsProps {
  onRate: (rating: CardRating) => void;
}

/** The four ratings look alike, as none is better or worse. */
export const CardRatings = ({ onRate }: CardRatingsProps) => (
  <div role="radiogroup" aria-label="How well did you know it?" className="grid flex-1 grid-cols-4 gap-2.5">
    {CARD_RATINGS.map(({ rating, label }) => (
      // biome-ignore lint/a11y/useSemanticElements: in native radio buttons an arrow key would submit a rating
      <button
        key={rating}
        type="button"
        role="radio"
        aria-checked={false}
        className="option border-input font-semibold"
        onClick={() => onRate(rating)}
      >
        <Lozenge>{rating}</Lozenge>
        {label}
      </button>
    ))}
  </div>
);

/** Keyboard shortcuts for the ratings. */
export const ratingKeys = (rate: CardRatingsProps["onRate"]) =>
  Object.fromEntries(CARD_RATINGS.map(({ rating }) => [rating, () => rate(rating)]));
