; Vazuzevu-setup.exe: installs for the current user without any questions, and starts the application.
;   /S         silent, and doesn't start the application: for an update while it is quitting
;   /RESTART   with /S: starts the application
; The student's data is in another folder, which the installer and the uninstaller never change.

; 32-bit Windows refuses to run such an installer. Node.js would fail there, too.
Target amd64-unicode
!include FileFunc.nsh
!include LogicLib.nsh
!include MUI2.nsh
!include WordFunc.nsh

!define FOLDER "$LOCALAPPDATA\Programs\Vazuzevu"
!define IDENTITY "com.vazuzevu.desktop"
!define UNINSTALL "Software\Microsoft\Windows\CurrentVersion\Uninstall\Vazuzevu"
!define ERROR_ALREADY_EXISTS 183
!define TOASTER "$INSTDIR\node_modules\node-notifier\vendor\snoreToast\snoretoast-x64.exe"

Name "Vazuzevu"
OutFile "${OUT}"
!uninstfinalize '${SIGN} "%1"' = 0
RequestExecutionLevel user
; Builds from the same files are identical.
SetDateSave off
SetCompressor /SOLID lzma
SetCompressorDictSize 64
; Packed first, because it is needed before anything is unpacked.
ReserveFile /plugin System.dll
BrandingText " "
VIProductVersion "${NUMBERS}"
VIAddVersionKey "CompanyName" "Vazuzevu"
VIAddVersionKey "ProductName" "Vazuzevu"
VIAddVersionKey "FileDescription" "Vazuzevu"
VIAddVersionKey "FileVersion" "${VERSION}"
VIAddVersionKey "LegalCopyright" ""
!define MUI_ICON "icon.ico"
!define MUI_UNICON "icon.ico"
!insertmacro MUI_PAGE_INSTFILES
!insertmacro MUI_UNPAGE_CONFIRM
!insertmacro MUI_UNPAGE_INSTFILES
!insertmacro MUI_LANGUAGE "English"
AutoCloseWindow true

; The installer and the uninstaller delete this folder, so it is fixed and doesn't depend on where they are started.
Function .onInit
  StrCpy $INSTDIR "${FOLDER}"
  ; Two installers at once would delete each other's files: after a second double-click, or when an update is still
  ; being installed. Windows releases the mutex when the first one ends.
  System::Call 'kernel32::CreateMutexW(p 0, i 1, w "Vazuzevu-setup") p .r1 ?e'
  Pop $0
  ${If} $0 = ${ERROR_ALREADY_EXISTS}
    ${IfNot} ${Silent}
      Quit
    ${EndIf}
    System::Call 'kernel32::WaitForSingleObject(p r1, i -1)'
  ${EndIf}
FunctionEnd
Function un.onInit
  StrCpy $INSTDIR "${FOLDER}"
FunctionEnd

; Retries for half a minute, as running programs and virus scanners lock the folder.
!define HAS_FAILED "$0 > 120"
!macro MoveFolder FROM TO
  StrCpy $0 0
  ${Do}
    ClearErrors
    Rename "${FROM}" "${TO}"
    ${IfNot} ${Errors}
      ${ExitDo}
    ${EndIf}
    IntOp $0 $0 + 1
    Sleep 250
  ${LoopUntil} ${HAS_FAILED}
!macroend

; Quits the running application as if its window was closed, and renames its folder once no program in it is running.
!macro FreeFolder
  ${If} ${FileExists} "$INSTDIR\*.*"
    RMDir /r "$INSTDIR.old"
    ${If} ${FileExists} "$INSTDIR\Vazuzevu.exe"
      ExecWait '"$INSTDIR\Vazuzevu.exe" --quit'
    ${EndIf}
    ${Do}
      !insertmacro MoveFolder "$INSTDIR" "$INSTDIR.old"
      ${IfNot} ${HAS_FAILED}
        ${ExitDo}
      ${EndIf}
      MessageBox MB_RETRYCANCEL|MB_ICONEXCLAMATION "Vazuzevu is still open. Please close it, then try again." /SD IDCANCEL IDRETRY +5
      SetOutPath "$PROFILE"
      RMDir /r "$INSTDIR.new"
      SetErrorLevel 1
      Quit
    ${Loop}
  ${EndIf}
!macroend

; Ends the installer, and opens the version that is already there.
!macro KeepInstalled REASON
  MessageBox MB_OK|MB_ICONEXCLAMATION "${REASON}" /SD IDOK
  ${If} $2 == "starts"
  ${AndIf} ${FileExists} "$INSTDIR\Vazuzevu.exe"
    Exec '"$INSTDIR\Vazuzevu.exe"'
  ${EndIf}
  SetErrorLevel 1
  Quit
!macroend

; In MB, for the student's data.
!define SPARE 32
!macro RequireRoom
  SectionGetSize ${APPLICATION_FILES} $0
  IntOp $0 $0 / 1024
  IntOp $0 $0 + ${SPARE}
  System::Call 'kernel32::GetDiskFreeSpaceExW(w "$LOCALAPPDATA", *l .r1, p 0, p 0) i .r3'
  System::Int64Op $1 / 1048576
  Pop $1
  IntOp $0 $0 - $1
  ${If} $3 <> 0
  ${AndIf} $0 > 0
    !insertmacro KeepInstalled "This computer's disk is too full to install Vazuzevu ${VERSION}. Please delete files that you no longer need, at least $0 MB, then open this installer again."
  ${EndIf}
!macroend

Section "" APPLICATION_FILES
  ${GetParameters} $0
  ClearErrors
  ${GetOptions} $0 "/RESTART" $2
  StrCpy $2 "starts"
  ${If} ${Errors}
  ${AndIf} ${Silent}
    StrCpy $2 "rests"
  ${EndIf}

  ; A power cut may have left the old version under its other name.
  ${IfNot} ${FileExists} "$INSTDIR\*.*"
    Rename "$INSTDIR.old" "$INSTDIR"
  ${EndIf}
  RMDir /r "$INSTDIR.old"
  RMDir /r "$INSTDIR.new"

  ${If} ${FileExists} "$INSTDIR\Vazuzevu.exe"
    ReadRegStr $0 HKCU "${UNINSTALL}" "DisplayVersion"
    ${VersionCompare} "$0" "${VERSION}" $1
    ${If} $1 = 1
      !insertmacro KeepInstalled "Vazuzevu $0 is already installed. It is newer than this installer, which has ${VERSION}, so nothing was changed."
    ${EndIf}
  ${EndIf}

  !insertmacro RequireRoom
  ; Unpacks beside the old version, so that a power cut always leaves a complete one.
  SetOutPath "$INSTDIR.new"
  ClearErrors
  File /r "${APPLICATION}\*.*"
  ${If} ${Errors}
    Call .onInstFailed
  ${EndIf}
  ; Not checked, as some virus scanners refuse it, and the application works without it.
  WriteUninstaller "$INSTDIR.new\uninstall.exe"
  ; The new folder stays the working folder until the old version has been moved. Windows lets nobody move it then;
  ; otherwise, an application that is being closed would remove it as the leftover of an interrupted installer.

  ; If the student has opened the application again meanwhile, the update waits until it is closed the next time.
  ${If} $2 == "rests"
  ${AndIf} ${FileExists} "$INSTDIR\node.exe"
    ClearErrors
    FileOpen $0 "$INSTDIR\node.exe" a
    ${If} ${Errors}
      SetOutPath "$PROFILE"
      RMDir /r "$INSTDIR.new"
      SetErrorLevel 1
      Quit
    ${EndIf}
    FileClose $0
  ${EndIf}

  StrCpy $1 "new"
  ${If} ${FileExists} "$INSTDIR\*.*"
    StrCpy $1 "update"
  ${EndIf}
  !insertmacro FreeFolder
  SetOutPath "$PROFILE"
  !insertmacro MoveFolder "$INSTDIR.new" "$INSTDIR"
  ${If} ${HAS_FAILED}
    Rename "$INSTDIR.old" "$INSTDIR"
    Call .onInstFailed
  ${EndIf}
  RMDir /r "$INSTDIR.old"

  ${IfNot} ${FileExists} "$SMPROGRAMS\Vazuzevu.lnk"
    ; Windows only shows notifications of applications with an identity in their Start menu entry.
    nsExec::Exec '"${TOASTER}" -install "Vazuzevu.lnk" "$INSTDIR\Vazuzevu.exe" ${IDENTITY}'
    Pop $0
    ${IfNot} ${FileExists} "$SMPROGRAMS\Vazuzevu.lnk"
      CreateShortCut "$SMPROGRAMS\Vazuzevu.lnk" "$INSTDIR\Vazuzevu.exe"
    ${EndIf}
  ${EndIf}
  ; Only for a new installation: an update must not restore a shortcut that the student has deleted.
  ${If} $1 == "new"
    CreateShortCut "$DESKTOP\Vazuzevu.lnk" "$INSTDIR\Vazuzevu.exe"
  ${EndIf}
  WriteRegStr HKCU "Software\Classes\AppUserModelId\${IDENTITY}" "DisplayName" "Vazuzevu"
  WriteRegStr HKCU "Software\Classes\AppUserModelId\${IDENTITY}" "IconUri" "$INSTDIR\build\icon.png"
  WriteRegStr HKCU "${UNINSTALL}" "DisplayName" "Vazuzevu"
  WriteRegStr HKCU "${UNINSTALL}" "DisplayVersion" "${VERSION}"
  WriteRegStr HKCU "${UNINSTALL}" "Publisher" "Vazuzevu"
  WriteRegStr HKCU "${UNINSTALL}" "DisplayIcon" "$INSTDIR\Vazuzevu.exe"
  WriteRegStr HKCU "${UNINSTALL}" "UninstallString" '"$INSTDIR\uninstall.exe"'
  WriteRegDWORD HKCU "${UNINSTALL}" "NoModify" 1
  WriteRegDWORD HKCU "${UNINSTALL}" "NoRepair" 1

  ${If} $2 == "starts"
    Exec '"$INSTDIR\Vazuzevu.exe"'
  ${EndIf}
SectionEnd

; Also called by NSIS, which ends the section if the disk gets full while the files are unpacked.
Function .onInstFailed
  SetOutPath "$PROFILE"
  RMDir /r "$INSTDIR.new"
  !insertmacro RequireRoom
  !insertmacro KeepInstalled "The files of Vazuzevu could not be written. Please open this installer again."
FunctionEnd

Section "Uninstall"
  SetOutPath "$PROFILE"
  !insertmacro FreeFolder
  RMDir /r "$INSTDIR.old"
  RMDir /r "$INSTDIR.new"
  Delete "$SMPROGRAMS\Vazuzevu.lnk"
  Delete "$DESKTOP\Vazuzevu.lnk"
  DeleteRegKey HKCU "Software\Classes\AppUserModelId\${IDENTITY}"
  DeleteRegKey HKCU "Software\Classes\vazuzevu"
  DeleteRegKey HKCU "${UNINSTALL}"
SectionEnd
