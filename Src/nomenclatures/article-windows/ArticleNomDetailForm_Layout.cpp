// What the pages of the article's window show, and what its lists offer.

#include "Src/nomenclatures/article-windows/ArticleNomDetailForm.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/settings/AppGeneralOptions.h"

#include <QTabWidget>

namespace {

TKeyItems Names(const QString& FromWhere)
{
    return FillKeyedListsFromQuery("SELECT ID, NAME FROM " + FromWhere, "ID", "NAME");
}

// A choice among the article's measures. It leaves out those that the chain's server hasn't numbered yet.
struct TMeasureChoice {
    TDVObjectComboBox* Combo;
    const char* Purpose;
    bool PrefersPack;
};

} // namespace

void TArticleNomDetailForm::FillLists()
{
    cbxGroup->SetKeyItems(Names("ARTICLE_GROUP ORDER BY NAME"));
    cbxProducer->SetKeyItems(Names("PRODUCER ORDER BY NAME"));
    cbxNZOKGroup->SetKeyItems(Names("N_NZOK_GROUP WHERE ID > 0"));
    cbxPrescriptionType->SetKeyItems(Names("N_PRESCRIPTION_TYPE WHERE ID NOT IN (3, 4)"));
    cbxProductGroup->SetKeyItems(Names("N_PRODUCT_GROUP"));
    cbxMedicalArticleType->SetKeyItems(Names("N_MEDICAL_ARTICLE_TYPE"));
    const TKeyItems Shelves = Names("SHELF ORDER BY NAME");
    cbxShelf->SetKeyItems(Shelves);
    cbxNZOKShelf->SetKeyItems(Shelves);
    TKeyItems DrugTypes = Names("N_DRUG_TYPE ORDER BY ID");
    DrugTypes.insert(DrugTypes.begin(), {"Не е опиат", 0});
    cbxDrugType->SetKeyItems(DrugTypes);
    for (const TVATLevel& Level : GeneralOptions->VATLevels)
        cbxVATLevel->AddKeyItem(Level.Description(), Level.ID());
}

void TArticleNomDetailForm::FillMeasures()
{
    TKeyItems Measures;
    for (const TArticleMeasure& Measure : FArticle.Measures())
        Measures.push_back({Measure.Name, Measure.ID});
    const TMeasureChoice Choices[] = {{cbxSaleDefaultMeasure, "по подразбиране в директни продажби", true},
                                      {cbxAutoDeliveryMeasure, "за автоматично завеждане", true},
                                      {cbxMinReserveMeasure, "за мин. запас", true},
                                      {cbxMinReserveNZOKMeasure, "за мин. запас по НЗОК", false}};
    const bool WasModified = FArticle.TPublishedObject::IsModified();
    for (const auto& [Combo, Purpose, PrefersPack] : Choices) {
        const QByteArray Property = Combo->Binding().DataProperty().toLatin1();
        const int Fallback = PrefersPack ? FArticle.PackMeasureID() : FArticle.AtomicMeasureID();
        if (IndexOfMeasure(FArticle.Measures(), FArticle.property(Property).toInt()) < 0)
            FArticle.setProperty(Property, Fallback);
        Combo->SetKeyItems(Measures);
        Combo->OnKeyValueChanged = [=, Combo = Combo, Purpose = QString(Purpose)](int OldID, int NewID) {
            if (NewID > 0)
                return;
            Combo->SetKeyValue(OldID > 0 ? OldID : Fallback);
            ShowWarning(
                QString(
                    "Не можете да изберете тази мярка %1, тъй като не е добавена все още в базата данни!\r\n"
                    "Моля, изберете я след като потвърдите промените!")
                    .arg(Purpose));
        };
    }
    FArticle.TPublishedObject::SetModified(WasModified); // proposed values are no change of the user's
}

void TArticleNomDetailForm::LayPages()
{
    // With fields of the usual width their rows would make the window wider than a small screen.
    for (QWidget* Reserve : QList<QWidget*>{edMinReserve, edMaxReserve, edMinReserveNZOK, edMaxReserveNZOK})
        Reserve->setFixedWidth(fontMetrics().horizontalAdvance("0000000"));
    edBasePrice->setFixedWidth(fontMetrics().horizontalAdvance("0000000,00"));
    QWidget* Content = Pages({{"Основни данни", GeneralPage()},
                              {"НЗОК", FundPage()},
                              {"Лекарствен справочник", ReferencePage()},
                              {"Цени и промоции", PricesPage()},
                              {"Други", OtherPage()}});
    FPages = qobject_cast<QTabWidget*>(Content);
    FPages->setObjectName("pcData");
    QFont Heading = font();
    Heading.setBold(true);
    lblArticleName->setFont(Heading);
    lblArticleName->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);
    lblArticleName->setMinimumWidth(1); // lets a long name be cut
    Lay({{lblArticleName, acMeasures, acSupplierCodes, acLaunchArticleHistoryReport},
         {Content},
         {acOK, acCancel}});
}

TLayoutRows TArticleNomDetailForm::GeneralPage()
{
    return {
        {"Име (лат.):", edName, acTransToEnglish},
        {"Име (кир.):", edCyrName, acTransToBul},
        {"Генерично име:", edGenerica, "Акт. к-во:", edActiveQuantity, "ATC код:", edATCCode},
        {Beside({{{"Производител:", cbxProducer},
                  {"Група:", cbxGroup},
                  {"Рафт:", cbxShelf},
                  {"ДДС:", cbxVATLevel},
                  {"Опиат:", cbxDrugType},
                  {cbIsSalable},
                  {cbIsMedicine},
                  {cbWithPrescriptionOnly},
                  {cbEMVSProduct}},
                 {{"Баркод 1:", edBarcode1, acGenerateBarcode1},
                  {"Баркод 2:", edBarcode2, acGenerateBarcode2},
                  {cbPrintBarcode, acAdditionalBarcodes},
                  {"Мярка в продажби:", cbxSaleDefaultMeasure},
                  {"Авт. завеждане:", cbxAutoDeliveryMeasure, acSuppliersAutoDelMeasures},
                  {"Мин. запас:", edMinReserve, "макс.:", edMaxReserve, cbxMinReserveMeasure},
                  {"Макс. Т.Н.:", edMaxOverrate, "%"},
                  {"ТО в своб. продажби:", edDefaultDiscount, "%"},
                  {"Макс. продажна цена:", edDirectSaleMaxPrice},
                  {cbIsMinistryPrice},
                  {"Базова цена:", edBasePrice, "лимит на доставка:", lblDeliveryPriceLimit}}})},
        {lblPriceGroups},
    };
}

TLayoutRows TArticleNomDetailForm::FundPage()
{
    return {{Beside({{{"НЗОК код:", edNZOKCode, "в опаковка:", edQuantityPerPack},
                      {"Предписване:", cbxNZOKGroup},
                      {"Рецепта:", cbxPrescriptionType},
                      {"Група продукти:", cbxProductGroup},
                      {"Вид изделие:", cbxMedicalArticleType},
                      {"Макс. цена:", edMaxPrice},
                      {"Реимбурсиране:", edReinbursement},
                      {"Макс. цена за пациент:", edMaxPatientPrice},
                      {"ТО по НЗОК:", edDefaultDiscountNZOK, "%"},
                      {"Период на лечение:", edPrescriptionPeriod, "дни"},
                      {"Дневна доза:", edDayDoseAllowed, lblAtomicMeasureName},
                      {"Мин. запас:", edMinReserveNZOK, "макс.:", edMaxReserveNZOK, cbxMinReserveNZOKMeasure},
                      {"Рафт за НЗОК:", cbxNZOKShelf}},
                     {{cbIsActive},
                      {cbIsFree},
                      {cbIsFullyPaid},
                      {cbIsContractDiscounted},
                      {cbIsDivisible},
                      {cbIsControlledDose},
                      {cbHasSticker},
                      {"Възрастови ограничения по диагнози:"},
                      {dgrAgeRestrictions}}})}};
}

TLayoutRows TArticleNomDetailForm::ReferencePage()
{
    return {
        {"Описание:", memDescription},
        {acHyperJump},
        {Beside({{{dgrSubstitudes}, {acAddSubst, acDeleteSubst}}, {{dgrLastPrices}, {acSPFixDenormFields}}})},
        {"Доп. информация:", memAdditionalInfo},
        {cbShowAdditionInfoInDirectSale, cbExportToServices}};
}

TLayoutRows TArticleNomDetailForm::OtherPage()
{
    return {{cbBlockOrdersAndDels},
            {cbDoNotUseClientCardDiscount},
            {Group("Изпълнителна агенция по лекарствата",
                   {{"Наименование:", edIALName}, {"INN:", edIALInn}, {"Притежател:", edIALPru}})},
            {Group("Национален съвет по цени",
                   {{"Код (F1 - избор):", edNSCRLPCode},
                    {"Макс. цена:", edNSCRLPMaxPrice},
                    {cbNSCRLPIsPril1, cbNSCRLPIsPril2, cbNSCRLPIsPril3, cbNSCRLPIsPril4}})}};
}
