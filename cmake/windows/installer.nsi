; Puts the folder that tools/windows has made onto a computer: makensis -DFOLDER=... -DVERSION=... -DREMOVED=...
; The program is an administrator's; the folder around it, with the pharmacy's data, is his who sits at the computer.
Target amd64-unicode
!include MUI2.nsh
!include WinVer.nsh
!include FileFunc.nsh

Name "Таворин"
OutFile "${FOLDER}-${VERSION}.exe"
RequestExecutionLevel admin
SetCompressor /SOLID lzma
BrandingText "Таворин ${VERSION}"
!define MUI_ICON "${ICON}"
!define MUI_UNICON "${ICON}"
!define MUI_WELCOMEFINISHPAGE_BITMAP "${SIDE}"
!define REMOVAL "Software\Microsoft\Windows\CurrentVersion\Uninstall\Tavorin"
!define SETTINGS "Software\Dravik\Tavorin\Options"
InstallDir "C:\Tavorin" ; whatever folder is chosen, the last name is added to it
InstallDirRegKey HKLM "${REMOVAL}" "InstallLocation" ; an update goes where the program is

Var IsKnownHere ; the pharmacy has worked on this computer before
Var Next

!define MUI_WELCOMEPAGE_TITLE "Таворин ${VERSION}"
!define MUI_WELCOMEPAGE_TEXT "Инсталирайте веднъж от профила на всеки потребител на Windows, който ще работи с \
програмата: само те виждат данните на аптеката."
!insertmacro MUI_PAGE_WELCOME
!insertmacro MUI_PAGE_DIRECTORY
!insertmacro MUI_PAGE_INSTFILES
!define MUI_FINISHPAGE_TITLE "Таворин е инсталиран"
!define MUI_FINISHPAGE_TEXT "$Next"
!define MUI_FINISHPAGE_RUN
!define MUI_FINISHPAGE_RUN_FUNCTION StartProgram
!define MUI_FINISHPAGE_RUN_TEXT "Отвори Таворин"
!define MUI_FINISHPAGE_SHOWREADME "$INSTDIR\Program\first-day.html"
!define MUI_FINISHPAGE_SHOWREADME_TEXT "Отвори „Първи ден“"
!define MUI_PAGE_CUSTOMFUNCTION_SHOW TickNext
!insertmacro MUI_PAGE_FINISH
!insertmacro MUI_UNPAGE_CONFIRM
!insertmacro MUI_UNPAGE_INSTFILES
!insertmacro MUI_LANGUAGE Bulgarian

!macro RefuseWhileRunning
    ${If} ${FileExists} "$INSTDIR\Program\Tavorin.exe"
        ${Do}
            ClearErrors
            FileOpen $0 "$INSTDIR\Program\Tavorin.exe" a
            ${IfNot} ${Errors}
                ${Break}
            ${ElseIf} ${Cmd} `MessageBox MB_RETRYCANCEL|MB_ICONEXCLAMATION "Таворин работи на този компютър. \
Затворете го и опитайте пак." /SD IDCANCEL IDCANCEL`
                Abort
            ${EndIf}
        ${Loop}
        FileClose $0
    ${EndIf}
!macroend

Function .onInit
    ${IfNot} ${AtLeastWin10}
        MessageBox MB_ICONSTOP "Таворин работи на Windows 10 или по-нов." /SD IDOK
        Abort
    ${EndIf}
    SetRegView 64
FunctionEnd

; Others are kept out of the whole folder, so a typed "C:\Program Files" must not be it.
Function TakeOwnFolder
    ${GetFileName} "$INSTDIR" $0
    ${DirState} "$INSTDIR" $1
    ${If} $0 != "Tavorin"
    ${AndIf} $1 == 1 ; something is in it
    ${AndIfNot} ${FileExists} "$INSTDIR\Program\Tavorin.exe"
        StrCpy $INSTDIR "$INSTDIR\Tavorin"
    ${EndIf}
FunctionEnd

Function FindFirebird
    ReadRegStr $0 HKLM "SOFTWARE\Firebird Project\Firebird Server\Instances" "DefaultInstance"
    ${If} ${FileExists} "$0\fbclient.dll"
    ${OrIf} ${FileExists} "$SYSDIR\fbclient.dll"
        Return
    ${EndIf}
    MessageBox MB_ICONINFORMATION "Данните на аптеката се пазят от Firebird 3, който още не е на този компютър. \
Изтеглете 64-битовия му инсталатор от firebirdsql.org и запомнете паролата, която той иска за SYSDBA." /SD IDOK
FunctionEnd

Function TickNext
    ${If} $IsKnownHere == 1
        ${NSD_Uncheck} $mui.FinishPage.ShowReadme
    ${Else}
        ${NSD_Uncheck} $mui.FinishPage.Run
    ${EndIf}
FunctionEnd

Function StartProgram ; by the desktop, not as an administrator
    Exec '"$WINDIR\explorer.exe" "$INSTDIR\Program\Tavorin.exe"'
FunctionEnd

Section
    SetShellVarContext all
    Call TakeOwnFolder
    !insertmacro RefuseWhileRunning

    SetOutPath "$INSTDIR"
    File /r "${FOLDER}\*.*"
    CreateDirectory "$INSTDIR\Data"
    WriteUninstaller "$INSTDIR\Program\Uninstall.exe"
    ExecWait '"$INSTDIR\Program\Tavorin.exe" --hand-over' $0
    ${If} $0 != 0
        MessageBox MB_ICONEXCLAMATION "Папката $INSTDIR не можа да бъде запазена само за този потребител. \
Ако с компютъра работят и други, ограничете достъпа до нея, преди да въведете данни." /SD IDOK
    ${EndIf}
    SetRegView 32 ; where the program and its companions look
    ReadRegStr $0 HKLM "${SETTINGS}" "DatabaseFolder"
    ${If} $0 == ""
        WriteRegStr HKLM "${SETTINGS}" "DatabaseFolder" "$INSTDIR\Data\"
        StrCpy $Next "Програмата е в $INSTDIR. Първата стъпка е да възстановите празната аптека; „Първи ден“ показва как."
    ${Else}
        StrCpy $IsKnownHere 1
        StrCpy $Next "Програмата е в $INSTDIR. Данните и настройките на аптеката не са променени."
    ${EndIf}
    SetRegView 64

    SetOutPath "$INSTDIR\Program"
    CreateShortcut "$DESKTOP\Таворин.lnk" "$INSTDIR\Program\Tavorin.exe"
    CreateShortcut "$SMPROGRAMS\Таворин.lnk" "$INSTDIR\Program\Tavorin.exe"
    WriteRegStr HKLM "${REMOVAL}" "DisplayName" "Таворин"
    WriteRegStr HKLM "${REMOVAL}" "DisplayVersion" "${VERSION}"
    WriteRegStr HKLM "${REMOVAL}" "DisplayIcon" "$INSTDIR\Program\Tavorin.exe"
    WriteRegStr HKLM "${REMOVAL}" "InstallLocation" "$INSTDIR"
    WriteRegStr HKLM "${REMOVAL}" "UninstallString" '"$INSTDIR\Program\Uninstall.exe"'
    Call FindFirebird
SectionEnd

; Only what was installed goes. The database, backups, logs and settings stay.
Section Uninstall
    SetShellVarContext all
    StrCpy $INSTDIR "$INSTDIR" -8 ; without \Program
    !insertmacro RefuseWhileRunning
    !include "${REMOVED}"
    RMDir /r "$INSTDIR\Program\Supplier_Resources" ; pictures that the program has fetched
    Delete "$INSTDIR\Program\_QUARNEL_SUPPORT*.exe*" ; and its tools for remote support
    Delete "$INSTDIR\Program\QuarnelVNC.exe*"
    Delete "$INSTDIR\Program\Uninstall.exe"
    RMDir "$INSTDIR\Program"
    Delete "$DESKTOP\Таворин.lnk"
    Delete "$SMPROGRAMS\Таворин.lnk"
    DeleteRegKey HKLM "${REMOVAL}"
    MessageBox MB_ICONINFORMATION "Програмата е премахната. Данните на аптеката остават в $INSTDIR." /SD IDOK
SectionEnd
