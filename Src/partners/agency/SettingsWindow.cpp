#include "Library/dialogs/MemoDialog.h"
#include "Src/core/Messages.h"
#include "Src/partners/agency/AgencySettings.h"
#include "Src/shared-ui/lists/GUIGenerator.h"

#include <QClipboard>
#include <QGuiApplication>

namespace {

const TSespaSetting* const ShownSettings[] = {
    &SespaActorRegNo, &SespaWSClientID,  &SespaWSClientPassword, &SespaUsername,
    &SespaPassword,   &SespaMaxBulkSize, &SespaCompanyPostCode,  &SespaCompanyLicenseNumber};

// The agency's mail about the registration has each setting behind such a label.
const std::pair<const char*, const TSespaSetting*> MailLabels[] = {
    {"Регистрационен номер/Registration number:", &SespaActorRegNo},
    {"Your Client ID:", &SespaWSClientID},
    {"Your Client secret:", &SespaWSClientPassword},
    {"Потребителско име за информационна система/Information system username:", &SespaUsername},
    {"Парола за информационна система/Information system password:", &SespaPassword}};

const QString HiddenPassword = "••••••••";

class TSespaSettingsForm : public TGUIGenerator {
public:
    ACTION(acPaste, "&Постави", "Ctrl+V");

    TSespaSettingsForm()
        : TGUIGenerator("Настройки СЕСПА", "SespaSettings",
                        {{"SETTING_NAME", TFieldType::String, 100},
                         {"SETTING_DISPLAY_NAME", TFieldType::String, 200},
                         {"SETTING_DATA", TFieldType::String, 1000}},
                        {{"SETTING_DISPLAY_NAME", "Наименование", 40},
                         {"SETTING_DATA", "Стойност", 50, Editable(), Coloured(QColor(255, 255, 225))}})
    {
        setWindowState(Qt::WindowNoState);
        acExport->setShortcut({}); // the mail has that key
        findChild<TAction*>("acClose")->setText("&Потвърди");
        AddAction("acEmail", "&Е-мейл", "Ctrl+E", [this] {
            ReadMail();
        })->setToolTip("Четене на данните за настройки от текста на е-мейл за регистрация от ИАЛ (Ctrl+E)");
        for (const TSespaSetting* Setting : ShownSettings)
            Rows.AppendRow({Setting->Name, Setting->Caption, Shown(*Setting)});
        Rows.First();
        Rows.BeforePost = [this] { StoreRow(); };
        Grid().SetCurrentField("SETTING_DATA");
    }

protected:
    void OpenRow() override { Grid().EditRow(); }

private:
    static QString Shown(const TSespaSetting& Setting)
    {
        return Setting.IsSecret && !Setting().isEmpty() ? HiddenPassword : Setting();
    }

    const TSespaSetting& Current() const
    {
        const QString Name = Rows.Current()["SETTING_NAME"].toString();
        return **std::ranges::find_if(ShownSettings, [&](const auto* Each) { return Each->Name == Name; });
    }

    void StoreRow()
    {
        const QString Entered = Rows["SETTING_DATA"].AsString().trimmed();
        const TSespaSetting& Setting = Current();
        if (Setting.IsSecret && Entered == HiddenPassword)
            return;
        Setting.Write(Entered);
        Rows["SETTING_DATA"] = Shown(Setting);
    }

    void ReadMail()
    {
        TDVMemoDialog Memo;
        Memo.Caption = "Копирайте и поставете текста от е-мейл с регистрационни данни от ИАЛ";
        Memo.FillScreen(0.8);
        if (Memo.Execute())
            ReadSespaRegistrationText(Memo.Text);
    }
    void acPasteExecute() { ReadSespaRegistrationText(QGuiApplication::clipboard()->text()); }

    void ReadSespaRegistrationText(const QString& Text)
    {
        bool IsFound = false;
        const QStringList Lines = Text.split('\n');
        for (const auto& [Label, Setting] : MailLabels)
            for (const QString& Line : Lines) {
                const qsizetype At = Line.indexOf(QString(Label));
                if (At < 0)
                    continue;
                if (const QString Value = Line.mid(At + QString(Label).size()).trimmed(); !Value.isEmpty()) {
                    Setting->Write(Value);
                    IsFound = true;
                }
                break;
            }
        if (!IsFound)
            throw EError("В текста няма регистрационни данни от ИАЛ. Копирайте целия текст на е-мейла.");
        Rows.ChangeShown([this] {
            Rows.Edit();
            Rows["SETTING_DATA"] = Shown(Current());
        });
    }
};

} // namespace

void ShowSespaSettings()
{
    TSespaSettingsForm().ShowModal();
}
