#include "Src/nzok-reporting/notices/SettingsForms.h"

#include "Platform/data/MemTable.h"
#include "Platform/values/Format.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/nomenclatures/lookups/RecordLookups.h"
#include "Src/nzok-reporting/notices/EDocumentSettings.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/settings/SettingsPages.h"
#include "Src/shared-ui/lists/GridForm.h"

#include <QCheckBox>
#include <QLineEdit>

namespace {

// Edits copies of the texts. The general options change when the user confirms.
class TNZOKSpecDataForm : public TTVNForm {
public:
    explicit TNZOKSpecDataForm(TSettingsPages* Pages)
        : TTVNForm("Данни за спецификация и Е-документи", Pages ? Pages->window() : nullptr), FPages(Pages)
    {
        setObjectName("NZOKSpecDataForm");
        for (const auto& [Edit, Property] : Fields)
            Edit->setText((Pages ? Pages->Entered(Property) : GeneralOptions->property(Property)).toString());
        Lay({{Group(
                 "Ръководител на аптеката - магистър-фармацевт",
                 {{"Име :", edMasterPharmacistName}, {"УИН :", edMasterPharmacistUIN, acSelectPharmacist}})},
             {Group("Адрес на аптеката", {{"Област :", edDistrict},
                                          {"Община :", edMunicipality},
                                          {"Гр. (с.) :", edCity},
                                          {"Улица :", edStreet, "No. :", edStreetNo},
                                          {"Ж.к. :", edResidentialArea, "Бл. :", edBlock},
                                          {"Вх. :", edEntrance, "Ет. :", edFloor, "Ап. :", edApartment}})},
             {acEDocumentsSettings, acOk, acCancel}});
    }

private:
    CONTROL(QLineEdit, edMasterPharmacistName);
    CONTROL(QLineEdit, edMasterPharmacistUIN);
    CONTROL(QLineEdit, edDistrict);
    CONTROL(QLineEdit, edMunicipality);
    CONTROL(QLineEdit, edCity);
    CONTROL(QLineEdit, edStreet);
    CONTROL(QLineEdit, edStreetNo);
    CONTROL(QLineEdit, edResidentialArea);
    CONTROL(QLineEdit, edBlock);
    CONTROL(QLineEdit, edEntrance);
    CONTROL(QLineEdit, edFloor);
    CONTROL(QLineEdit, edApartment);
    ACTION(acSelectPharmacist, "Избор F1", "F1");
    ACTION(acOk, "По&твърди", "Ctrl+Return");
    ACTION(acCancel, "&Откажи", "Esc");
    ACTION(acEDocumentsSettings, "&Е-документи", "");

    const std::pair<QLineEdit*, const char*> Fields[12] = {
        {edMasterPharmacistName, "SpecMasterPharmacistName"},
        {edMasterPharmacistUIN, "SpecMasterPharmacistUIN"},
        {edDistrict, "SpecDistrict"},
        {edMunicipality, "SpecMunicipality"},
        {edCity, "SpecCity"},
        {edStreet, "SpecStreet"},
        {edStreetNo, "SpecStreetNo"},
        {edResidentialArea, "SpecResidentialArea"},
        {edBlock, "SpecBlock"},
        {edEntrance, "SpecEntrance"},
        {edFloor, "SpecFloor"},
        {edApartment, "SpecApartment"},
    };

    void acSelectPharmacistExecute()
    {
        if (const auto Picked = SelectPharmacist()) {
            edMasterPharmacistName->setText(Picked->Name);
            edMasterPharmacistUIN->setText(Picked->UIN);
        }
    }
    void acOkExecute()
    {
        for (const auto& [Edit, Property] : Fields)
            if (FPages)
                FPages->Enter(Property, Edit->text());
            else
                GeneralOptions->setProperty(Property, Edit->text());
        CloseWith(mrOk);
    }
    void acCancelExecute() { CloseWith(mrCancel); }
    void acEDocumentsSettingsExecute() { ShowEDocumentSettingsWindow(); }

    TSettingsPages* const FPages;
};

class TEDocumentSettingsForm : public TGridForm {
public:
    TEDocumentSettingsForm()
        : TGridForm("Настройки Е-Документи към НЗОК"),
          FRows({{"SETTING_NAME", TFieldType::String, 300},
                 {"SETTING_DESCRIPTION", TFieldType::String, 2000},
                 {"SETTING_DATA", TFieldType::String, 2000},
                 {"MIN_LENGTH", TFieldType::Integer},
                 {"MAX_LENGTH", TFieldType::Integer}})
    {
        setObjectName("EDocumentSettingsForm");
        EnsureEDocumentSettings();
        FRows.Open();
        for (const auto Stored = OpenQuery("SELECT * FROM NHIF_EDOC_SETTINGS ORDER BY ID"); !Stored->IsEof();
             Stored->Next())
            FRows.AppendRow({(*Stored)["NAME"].Value(), (*Stored)["DESCRIPTION"].Value(),
                             (*Stored)["SETTING_DATA"].Value(), (*Stored)["MIN_LENGTH"].Value(),
                             (*Stored)["MAX_LENGTH"].Value()});
        FRows.First();
        FRows.BeforePost = [this] { Store(); };
        dgrSettings->SetDataSet(&FRows);
        ServeGrid(dgrSettings);
        cbxGenOptNHIF2019XMLExportEMVSData->setChecked(GeneralOptions->NHIF2019XMLExportEMVSData());
        connect(cbxGenOptNHIF2019XMLExportEMVSData, &QCheckBox::clicked, this, [](bool Checked) {
            GeneralOptions->SetNHIF2019XMLExportEMVSData(Checked);
            GeneralOptions->Save();
        });
        Lay({{dgrSettings}, {cbxGenOptNHIF2019XMLExportEMVSData}, {acClose}});
        setWindowState(Qt::WindowMaximized);
    }

private:
    CONTROL(TGrid, dgrSettings,
            {{"SETTING_DESCRIPTION", "Настройка", 95}, {"SETTING_DATA", "Данни", 45, Editable()}});
    CONTROL(QCheckBox, cbxGenOptNHIF2019XMLExportEMVSData,
            "Включвай данни за верификация в отчет към НЗОК (XML-файл)");
    ACTION(acClose, "&Затвори", "Esc");

    void Store()
    {
        const QString Data = FRows["SETTING_DATA"].AsString();
        const int Least = FRows["MIN_LENGTH"].AsInteger(), Most = FRows["MAX_LENGTH"].AsInteger();
        if (Data.size() < Least)
            throw EError(Format("Минималната дължина на данните за полето е %d символа!", {Least}));
        if (Most > 0 && Data.size() > Most)
            throw EError(Format("Максималната дължина на данните за полето е %d символа!", {Most}));
        WriteEDocumentSetting(FRows["SETTING_NAME"].AsString(), Data);
    }
    void acCloseExecute() { CloseWith(mrOk); }

    TMemTable FRows;
};

} // namespace

bool ShowNZOKSpecDataWindow(TSettingsPages* Pages)
{
    return TNZOKSpecDataForm(Pages).ShowModal() == mrOk;
}

void ShowEDocumentSettingsWindow()
{
    TEDocumentSettingsForm().ShowModal();
}
