/** "0803 123 4567" for a Nigerian number, which is stored as "+2348031234567"; any other one as it is. */
export const formatPhoneForDisplay = (number: string) =>
  number.replace(/^\+234(\d{3})(\d{3})(\d{4})$/, "0$1 $2 $3");
