#include "Src/nomenclatures/suppliers/SuppliersNomDetailForm.h"

#include "Src/nomenclatures/suppliers/SespaSupplierInfo.h"

#include <QKeyEvent>
#include <QRegularExpressionValidator>

std::function<void(int SupplierID)> EditSupplierOrderSettings;
std::function<void(int SupplierID)> OpenSupplierCatalogue;

namespace {

// Accepts up to two digits or letters. Small letters become capital ones.
class TStickerValidator : public QRegularExpressionValidator {
public:
    explicit TStickerValidator(QObject* Owner)
        : QRegularExpressionValidator(QRegularExpression("[0-9A-Z]{0,2}"), Owner)
    {}
    State validate(QString& Text, int& At) const override
    {
        Text = Text.toUpper();
        return QRegularExpressionValidator::validate(Text, At);
    }
};

} // namespace

TSuppliersNomDetailForm::TSuppliersNomDetailForm(TSupplier& Supplier, QWidget* Owner)
    : TRecordEditForm("Данни за доставчика", Supplier, Owner), FSupplier(Supplier)
{
    edSticker->setValidator(new TStickerValidator(edSticker));
    edSticker->setPlaceholderText("две латински букви или цифри");
    edPharmacyCode->setToolTip(
        "Код на вашата аптека в номенклатурата на доставчика. Използва се за идентифициране при "
        "извършване на автоматична заявка за доставка.");
    for (const auto& [Control, Length] : {std::pair{edName, 100},
                                          {edAddress, 200},
                                          {edTel, 20},
                                          {edEmail, 50},
                                          {edBulstat, 13},
                                          {edVatID, 20},
                                          {edPharmacyCode, 8},
                                          {edSupplierOverrate, 8},
                                          {edBank, 100},
                                          {edBankAccount, 10},
                                          {edBranchNo, 100},
                                          {edBankAddress, 200},
                                          {edBankCode, 8},
                                          {edIbanBankCode, 8},
                                          {edIbanBankAccount, 22},
                                          {edIbanVatAccount, 22}})
        Control->setMaxLength(Length);
    acOrders->OnUpdate = [this] { acOrders->setEnabled(EditSupplierOrderSettings && !FSupplier.IsNew()); };
    if (!EditSupplierOrderSettings)
        acOrders->SetMissing("Услугите за заявки не са налични.");

    Edit(Supplier);
    LayRecord({
        {"Наименование:", edName},
        {"Стикер:", edSticker},
        {"Адрес:", edAddress},
        {"Телефон:", edTel, "E-mail:", edEmail},
        {"ЕИК :", edBulstat, "ИН по ДДС :", edVatID, chbIsTaxRegistered},
        {"Код на аптеката:", edPharmacyCode, "Т.Н. % :", edSupplierOverrate},
        {cbIsNZOKSupplier},
        {cbIsSpecial},
        {rgDiscountType},
        {Pages({{"Основни данни",
                 {{"Банка:", edBank},
                  {"Клон:", edBranchNo},
                  {"Адрес:", edBankAddress},
                  {"Сметка:", edBankAccount, "Банков код:", edBankCode}}},
                {"IBAN данни",
                 {{"Банков код:", edIbanBankCode},
                  {"IBAN сметка:", edIbanBankAccount},
                  {"IBAN сметка по ДДС:", edIbanVatAccount}}}})},
        {acOrders, acSespa},
    });
    AskBeforeDropping();
}

bool TSuppliersNomDetailForm::KeyPreview(QKeyEvent& Key)
{
    if (Key.modifiers() == (Qt::ControlModifier | Qt::AltModifier | Qt::ShiftModifier))
        cbIsNZOKSupplier->setEnabled(true);
    return false;
}

void TSuppliersNomDetailForm::acOrdersExecute()
{
    EditSupplierOrderSettings(FSupplier.ID());
}

void TSuppliersNomDetailForm::acSespaExecute()
{
    if (EditSespaSupplierInfo(FSupplier, this))
        RefreshBoundControls(*this);
}
