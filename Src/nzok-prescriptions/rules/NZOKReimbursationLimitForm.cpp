#include "Src/nzok-prescriptions/rules/NZOKReimbursationLimitForm.h"

#include "Library/DVObjectDataSet/ObjectView.h"
#include "Src/core/Messages.h"

namespace {

QString LevaText(Currency Amount)
{
    return Format("%.2f лв.", {Amount});
}

void ShowLeva(QLabel& Label, Currency Amount, bool IsGood)
{
    Label.setText(LevaText(Amount));
    QPalette Colours = Label.palette();
    Colours.setColor(QPalette::WindowText, IsGood ? Qt::darkGreen : Qt::red);
    Label.setPalette(Colours);
}

} // namespace

TNZOKReimbursationLimitForm::TNZOKReimbursationLimitForm(TPrescription& Prescription,
                                                         const QList<TPrescriptionItem*>& Lines,
                                                         const QString& Explanation, Currency Limit,
                                                         Currency AlreadyReimbursed)
    : TTVNForm("Ограничения в реимбурсните нива"),
      FPrescription(Prescription),
      FAvailable(Limit - AlreadyReimbursed)
{
    memExplanation->setPlainText(Explanation);
    memExplanation->setReadOnly(true);
    memExplanation->setFocusPolicy(Qt::NoFocus);
    memExplanation->setMinimumSize(fontMetrics().averageCharWidth() * 130, fontMetrics().lineSpacing() * 17);
    lblLimit->setText(LevaText(Limit));

    for (TPrescriptionItem* Line : Lines)
        FRows.Add(std::make_unique<TRow>(Line));
    FRows.OnNew = {};
    for (const char* Field : {"UNIT_SALE_PRICE", "UNIT_REIMB_PRICE", "REIMBURSATION_PRICE"})
        dgrPrescriptionItems->Change(Field, Editable(), Coloured(palette().toolTipBase().color()));
    dgrPrescriptionItems->Change(
        "PATIENT_PRICE", FooterBy([this] { return LevaText(Total(&TPrescriptionItem::PatientPrice)); }));
    dgrPrescriptionItems->Change("REIMBURSATION_PRICE", FooterBy([this] {
                                     return LevaText(Total(&TPrescriptionItem::ReimbursationPrice));
                                 }));
    ShowObjects(*dgrPrescriptionItems, FRows);

    Lay({{"УКАЗАНИЯ :"},
         {memExplanation},
         {"ЛИМИТ :", lblLimit},
         {dgrPrescriptionItems},
         {"ПРЕВИШЕНИЕ :", lblExcess},
         {"ОСТАВАЩИ :", lblRemaining},
         {acOk, acCancel}});
    ShowFigures();
    dgrPrescriptionItems->SetCurrentField("REIMBURSATION_PRICE");
    dgrPrescriptionItems->setFocus();
}

bool TNZOKReimbursationLimitForm::Execute()
{
    std::vector<std::pair<TPrescriptionItem*, TFundPrices>> Before;
    for (TPrescriptionItem* Line : FPrescription.Items())
        Before.emplace_back(Line, Line->Prices());
    if (ShowModal() == mrOk)
        return true;
    for (const auto& [Line, Prices] : Before) {
        Line->SetUnitSalePrice(Prices.UnitSalePrice);
        Line->SetUnitReimbursationPrice(Prices.UnitReimbursationPrice);
    }
    Recalculate();
    return false;
}

std::vector<TObjectColumn<TNZOKReimbursationLimitForm::TRow>> TNZOKReimbursationLimitForm::Columns()
{
    const auto By = [this](TSetter Set) {
        return [this, Set](TRow& Row, const QVariant& Amount) {
            (this->*Set)(*Row.Line, Amount.value<Currency>());
            Recalculate();
        };
    };
    using TSelf = TNZOKReimbursationLimitForm;
    return {
        {"NZOK_CODE", [](const TRow& Row) { return Row.Line->Article.NZOK_CODE(); }, 5},
        {"ARTICLE_NAME", [](const TRow& Row) { return Row.Line->Article.CYR_NAME(); }, 100},
        {"GIVEN_QUANTITY", [](const TRow& Row) { return Row.Line->GivenQuantity(); }},
        {"UNIT_SALE_PRICE", [](const TRow& Row) { return Row.Line->UnitSalePrice(); },
         By(&TSelf::SetUnitSalePrice)},
        {"UNIT_REIMB_PRICE", [](const TRow& Row) { return Row.Line->UnitReimbursationPrice(); },
         By(&TSelf::SetUnitReimbursement)},
        {"PATIENT_PRICE", [](const TRow& Row) { return Row.Line->PatientPrice(); }},
        {"REIMBURSATION_PRICE", [](const TRow& Row) { return Row.Line->ReimbursationPrice(); },
         By(&TSelf::SetReimbursement)},
    };
}

void TNZOKReimbursationLimitForm::SetUnitSalePrice(TPrescriptionItem& Line, Currency Price)
{
    Line.SetUnitSalePrice(std::max(Price, Currency()));
    if (Price < 0)
        ShowError("Единичната продажна цена не може да е отрицателна!");
}

void TNZOKReimbursationLimitForm::SetUnitReimbursement(TPrescriptionItem& Line, Currency Price)
{
    const Currency Most = Line.Article.REINBURSEMENT();
    Line.SetUnitReimbursationPrice(std::clamp(Price, Currency(), Most));
    if (Price > Most)
        ShowErrorFmt(
            "Единичната реимбурсна цена не може да е по-висока от указаната в актуализацията ( %.2f лв. ) !",
            {Most});
    if (Price < 0)
        ShowError("Единичната реимбурсна цена не може да е отрицателна!");
}

void TNZOKReimbursationLimitForm::SetReimbursement(TPrescriptionItem& Line, Currency Amount)
{
    if (Line.GivenQuantity() > 0)
        SetUnitReimbursement(Line, Amount * Line.AtomicFactor() / Line.GivenQuantity());
}

void TNZOKReimbursationLimitForm::Recalculate()
{
    FPrescription.Recalculate({.AskRaisePrice = false});
    ShowFigures();
}

Currency TNZOKReimbursationLimitForm::Total(Currency (TPrescriptionItem::*Amount)() const) const
{
    Currency Sum;
    for (const TRow& Row : FRows)
        Sum += (Row.Line->*Amount)();
    return Sum;
}

void TNZOKReimbursationLimitForm::ShowFigures()
{
    const Currency Left = FAvailable - Total(&TPrescriptionItem::ReimbursationPrice);
    ShowLeva(*lblExcess, std::max(-Left, Currency()), Left >= 0);
    ShowLeva(*lblRemaining, std::max(Left, Currency()), Left > 0);
    dgrPrescriptionItems->RenewFooter();
    dgrPrescriptionItems->viewport()->update();
}
