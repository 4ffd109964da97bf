; Vazuzevu-setup.exe: asks nothing, needs no administrator, and starts the application when it is there.
;   /S         shows nothing and starts nothing, as for an update while the application ends
;   /RESTART   starts it all the same
; The student's data is in another folder, which neither installing nor removing touches.
; Also the one that 32-bit Windows refuses at once: Node.js would fail there.
Target amd64-unicode
!include FileFunc.nsh
!include LogicLib.nsh
!include MUI2.nsh

!define FOLDER "$LOCALAPPDATA\Programs\Vazuzevu"
!define IDENTITY "com.vazuzevu.desktop"
!define UNINSTALL "Software\Microsoft\Windows\CurrentVersion\Uninstall\Vazuzevu"
!define TOASTER "$INSTDIR\node_modules\node-notifier\vendor\snoreToast\snoretoast-x64.exe"

Name "Vazuzevu"
OutFile "${OUT}"
RequestExecutionLevel user
InstallDir "${FOLDER}"
SetCompressor /SOLID lzma
SetCompressorDictSize 64
BrandingText " "
VIProductVersion "${NUMBERS}"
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

; Has the running application end as if its window was closed, and takes its folder away once nothing in it runs.
!macro FreeFolder
  ${If} ${FileExists} "$INSTDIR\*.*"
    RMDir /r "$INSTDIR.old"
    ${If} ${FileExists} "$INSTDIR\Vazuzevu.exe"
      ExecWait '"$INSTDIR\Vazuzevu.exe" --quit'
    ${EndIf}
    StrCpy $0 0
    ${Do}
      ClearErrors
      Rename "$INSTDIR" "$INSTDIR.old"
      ${IfNot} ${Errors}
        ${ExitDo}
      ${EndIf}
      IntOp $0 $0 + 1
      ${If} $0 > 120
        MessageBox MB_RETRYCANCEL|MB_ICONEXCLAMATION "Vazuzevu is still open. Please close it, then try again." /SD IDCANCEL IDRETRY +3
        SetErrorLevel 1
        Quit
        StrCpy $0 0
      ${EndIf}
      Sleep 250
    ${Loop}
    RMDir /r "$INSTDIR.old"
  ${EndIf}
!macroend

Section
  ; Beside the old version, so that there is a whole one whenever the power goes.
  RMDir /r "$INSTDIR.new"
  SetOutPath "$INSTDIR.new"
  ClearErrors
  File /r "${APPLICATION}\*.*"
  ${If} ${Errors}
    SetErrorLevel 1
    Abort "There is not enough room on the disk."
  ${EndIf}
  SetOutPath "$PROFILE"

  StrCpy $1 "new"
  ${If} ${FileExists} "$INSTDIR\*.*"
    StrCpy $1 "update"
  ${EndIf}
  !insertmacro FreeFolder
  Rename "$INSTDIR.new" "$INSTDIR"

  ${IfNot} ${FileExists} "$SMPROGRAMS\Vazuzevu.lnk"
    ; Windows shows notifications only of who has such an entry with an identity.
    nsExec::Exec '"${TOASTER}" -install "Vazuzevu.lnk" "$INSTDIR\Vazuzevu.exe" ${IDENTITY}'
    Pop $0
    ${IfNot} ${FileExists} "$SMPROGRAMS\Vazuzevu.lnk"
      CreateShortCut "$SMPROGRAMS\Vazuzevu.lnk" "$INSTDIR\Vazuzevu.exe"
    ${EndIf}
  ${EndIf}
  ; Who has removed it from the desktop doesn't want it back with each update.
  ${If} $1 == "new"
    CreateShortCut "$DESKTOP\Vazuzevu.lnk" "$INSTDIR\Vazuzevu.exe"
  ${EndIf}
  WriteRegStr HKCU "Software\Classes\AppUserModelId\${IDENTITY}" "DisplayName" "Vazuzevu"
  WriteRegStr HKCU "Software\Classes\AppUserModelId\${IDENTITY}" "IconUri" "$INSTDIR\build\icon.png"
  WriteUninstaller "$INSTDIR\uninstall.exe"
  WriteRegStr HKCU "${UNINSTALL}" "DisplayName" "Vazuzevu"
  WriteRegStr HKCU "${UNINSTALL}" "DisplayVersion" "${VERSION}"
  WriteRegStr HKCU "${UNINSTALL}" "DisplayIcon" "$INSTDIR\Vazuzevu.exe"
  WriteRegStr HKCU "${UNINSTALL}" "UninstallString" '"$INSTDIR\uninstall.exe"'
  WriteRegDWORD HKCU "${UNINSTALL}" "NoModify" 1
  WriteRegDWORD HKCU "${UNINSTALL}" "NoRepair" 1

  ${GetParameters} $0
  ClearErrors
  ${GetOptions} $0 "/RESTART" $1
  ${IfNot} ${Errors}
  ${OrIfNot} ${Silent}
    Exec '"$INSTDIR\Vazuzevu.exe"'
  ${EndIf}
SectionEnd

Section "Uninstall"
  SetOutPath "$PROFILE"
  !insertmacro FreeFolder
  Delete "$SMPROGRAMS\Vazuzevu.lnk"
  Delete "$DESKTOP\Vazuzevu.lnk"
  DeleteRegKey HKCU "Software\Classes\AppUserModelId\${IDENTITY}"
  DeleteRegKey HKCU "Software\Classes\vazuzevu"
  DeleteRegKey HKCU "${UNINSTALL}"
SectionEnd
