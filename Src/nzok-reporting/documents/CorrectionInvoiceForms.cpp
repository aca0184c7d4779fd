#include "Src/nzok-reporting/documents/CorrectionInvoiceForms.h"

#include "Platform/values/Format.h"
#include "Src/core/CutoverDates.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/DataModule.h"
#include "Src/fiscal/documents/Cents.h"
#include "Src/nzok-reporting/claim/FundClaim.h"
#include "Src/nzok-reporting/documents/FundInvoice.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/shared-ui/choosing/DocumentLookup.h"
#include "Src/shared-ui/forms/ActionStates.h"

namespace {

TLookupField::TFound Shown(const TNZOKCorrectionInvoice::TCorrected& Document)
{
    if (Document.ID < 0)
        return {};
    return TLookupField::TRecord{
        Document.ID, Document.First.toString("dd.MM.yyyy") + " - " + Document.Last.toString("dd.MM.yyyy"),
        QString::number(Document.No)};
}

Currency WithoutItsSign(Currency Amount)
{
    return std::max(Amount, -Amount);
}

int SumWidth(const QLabel& Sum)
{
    return Sum.fontMetrics().horizontalAdvance("0 000 000,00");
}

TLayoutRows NumbersOf(const TNZOKCorrectionInvoice& Note, const QString& CorrectedTitle)
{
    const auto Padded = [](qint64 No) { return QString("%1").arg(No, 10, 10, QChar('0')); };
    return {{"Номер:", new QLabel(Padded(Note.INVOICE_NO())),
             "Дата:", new QLabel(Note.INVOICE_DATE().toString("dd.MM.yyyy"))},
            {CorrectedTitle, new QLabel(Padded(Note.Corrected().No))}};
}

} // namespace

TNZOKCorrectionInvoiceParamsDlgForm::TNZOKCorrectionInvoiceParamsDlgForm(TNZOKCorrectionInvoice& Note,
                                                                         QWidget* Owner)
    : TTVNForm("Кредитно известие - НЗОК", Owner), FNote(Note)
{
    setObjectName("NZOKCorrectionInvoiceParamsDlgForm");
    const bool IsInvoice = ReportsWithInvoices();
    Edit(Note);
    Lay({{"Номер:", edDocumentNo},
         {"Дата:", dtpDocumentDate},
         {IsInvoice ? "Към фактура No.:" : "Към фин.отчет No.:", edRzokInvoiceNo},
         {IsInvoice ? "Фактура No.:" : "Кр.Фин.отчет No.:", edInvoiceNo},
         {IsInvoice ? "Фактура дата:" : "Кр.Фин.отчет дата:", dtpInvoiceDate},
         {"Забележка:", memRemark},
         {acOK, acCancel}});
    edDocumentNo->setEnabled(false);
    edInvoiceNo->setEnabled(!IsInvoice); // the program numbers invoices itself
    edInvoiceNo->setMaxLength(10);
    edRzokInvoiceNo->NoCode.clear();
    edRzokInvoiceNo->Find = [](const QString& Typed) {
        return Shown(FindCorrected("INVOICE_NO", Typed.toLongLong()));
    };
    edRzokInvoiceNo->Pick = [this](int Current) { return Pick(Current); };
    edRzokInvoiceNo->Show(Shown(Note.Corrected()));
    dtpDocumentDate->setFocus();
}

TLookupField::TFound TNZOKCorrectionInvoiceParamsDlgForm::Pick(int CurrentNo)
{
    const QString Name = ReportsWithInvoices() ? "Фактура" : "Фин. отчет";
    const TPickedRow Row = ExecuteDocumentLookup({
        .Caption = Name + " към НЗОК",
        .Key = "NZOKInvoice",
        .Sql = "SELECT ID, INVOICE_NO, INVOICE_DATE, PERIOD_START, PERIOD_END FROM RZOK_INVOICE "
               "WHERE IS_INVOICE = :IS_INVOICE ORDER BY INVOICE_NO",
        .Params = {{"IS_INVOICE", ReportsWithInvoices()}},
        .Columns = {{"INVOICE_NO", Name + " No.", 12},
                    {"INVOICE_DATE", Name + " дата", 12, "dd.mm.yyyy"},
                    {"PERIOD_START", "Период|Начална дата", 12, "dd.mm.yyyy"},
                    {"PERIOD_END", "Период|Крайна дата", 12, "dd.mm.yyyy"}},
        .Current = CurrentNo,
    });
    return Row ? Shown(FindCorrected("ID", Row["ID"].toInt())) : std::nullopt;
}

void TNZOKCorrectionInvoiceParamsDlgForm::acOKExecute()
{
    FNote.SetRZOK_INVOICE_ID(edRzokInvoiceNo->Demand("Изберете фактура към НЗОК!").No);
    FNote.SetREMARK(FNote.REMARK().left(200));
    CloseWith(mrOk);
}

TNZOKCorrectionInvoiceEditForm::TNZOKCorrectionInvoiceEditForm(TNZOKCorrectionInvoice& Note, QWidget* Owner)
    : TTVNForm("Кредитно известие - НЗОК", Owner), FNote(Note)
{
    setObjectName("NZOKCorrectionInvoiceEditForm");
    Edit(Note);
    TLayoutRows Rows = NumbersOf(Note, "Към фактура номер:");
    Rows.insert(
        Rows.end(),
        {{"Лекарствени продукти по чл. 33 от НРД", edType1Quantity, "бр.", edType1Price, "лв"},
         {"Лекарствени продукти 1С със сп. режим на предписание", edType2Quantity, "бр.", edType2Price, "лв"},
         {"Животоспасяващи и животоподдържащи лек. продукти", edType3Quantity, "бр.", edType3Price, "лв"},
         {"Стойност на сделката:", edTotalPrice},
         {"ДДС:", edTotalPriceVat},
         {"ВСИЧКО:", lblGrandTotal},
         {acConfirm, acCancel}});
    Lay(Rows);
    for (TDVObjectEdit* Price : {edType1Price, edType2Price, edType3Price})
        Price->OnValueChanged = [this](const QVariant&, const QVariant&) {
            FNote.SetTYPE1_PRICE(ToCents(FNote.TYPE1_PRICE()));
            FNote.SetTYPE2_PRICE(ToCents(FNote.TYPE2_PRICE()));
            FNote.SetTYPE3_PRICE(ToCents(FNote.TYPE3_PRICE()));
            FNote.SetTOTAL_PRICE(FNote.TYPE1_PRICE() + FNote.TYPE2_PRICE() + FNote.TYPE3_PRICE());
            TotalChanged();
        };
    edTotalPrice->OnValueChanged = [this](const QVariant&, const QVariant&) { TotalChanged(); };
    edTotalPriceVat->OnValueChanged = [this](const QVariant&, const QVariant&) { ShowGrandTotal(); };
    lblGrandTotal->setMinimumWidth(SumWidth(*lblGrandTotal));
    ShowGrandTotal();
    edType1Quantity->setFocus();
}

void TNZOKCorrectionInvoiceEditForm::TotalChanged()
{
    FNote.SetTOTAL_PRICE_VAT(ToCents(FNote.TOTAL_PRICE() * 0.2));
    RefreshBoundControls(*this);
    ShowGrandTotal();
}

void TNZOKCorrectionInvoiceEditForm::ShowGrandTotal()
{
    lblGrandTotal->setText(FormatFloat("0.00", FNote.TOTAL_PRICE() + FNote.TOTAL_PRICE_VAT()));
}

TReportItems::TReportItems(const QString& Prefix, bool HasPatientsShare,
                           const std::function<void(bool IsNegative)>& Changed)
{
    TLayoutRows Rows{
        {"1. Обща стойност на реализираните продажби от Издателя (по договор с РЗОК) в лева", lblTochka1},
        {"1.1. Стойност, заплатена на издателя от ЗЗОЛ в лева", edType2Price},
        {"2. Стойност, дължима от РЗОК на Издателя за реализираните от него продажби по Договора в лева :",
         edType1Price},
        {"3. Стойност, дължима от РЗОК на Издателя за изпълнени рецепти по чл.19, ал.2 от Договора :",
         edType3Price},
        {"4. Всичко, дължими суми от РЗОК на Издателя по договор за отчетния период", lblTotalValue}};
    if (!HasPatientsShare) {
        Rows.erase(Rows.begin() + 1);
        edType2Price->hide();
    }
    Lay(Rows);
    for (QLabel* Sum : {lblTochka1, lblTotalValue})
        Sum->setMinimumWidth(SumWidth(*Sum));
    const std::pair<TDVEdit*, Currency TAmounts::*> Edits[] = {
        {edType2Price, &TAmounts::Patient}, {edType1Price, &TAmounts::Fund}, {edType3Price, &TAmounts::Fees}};
    for (const auto& [Edit, Member] : Edits) {
        Edit->setObjectName(QString(Edit->objectName()).replace("ed", "ed" + Prefix));
        Edit->OnValueChanged = [this, Member = Member, Changed](const QVariant&, const QVariant& Value) {
            const Currency Typed = ToCents(Currency(Value.toDouble()));
            FAmounts.*Member = WithoutItsSign(Typed);
            Show(FAmounts);
            Changed(Typed < Currency());
        };
    }
    Show({});
}

void TReportItems::Show(const TAmounts& Amounts)
{
    FAmounts = Amounts;
    edType2Price->SetValue(Amounts.Patient.ToDouble());
    edType1Price->SetValue(Amounts.Fund.ToDouble());
    edType3Price->SetValue(Amounts.Fees.ToDouble());
    lblTotalValue->setText(FormatFloat("0.00", Amounts.Owed()));
    lblTochka1->setText(FormatFloat("0.00", GeneralOptions->NZOKUseFinOt4et1And4EqualValues()
                                                ? Amounts.Owed()
                                                : Amounts.Fund + Amounts.Patient));
}

TNZOKCorrectionFinReportEditForm::TNZOKCorrectionFinReportEditForm(TNZOKCorrectionInvoice& Note,
                                                                   QWidget* Owner)
    : TTVNForm("Кредитно / Дебитно известие - НЗОК", Owner),
      FNote(Note),
      FCorrected(Note.Corrected()),
      FIsInParts(FCorrected.First >= CutoverDate20140501)
{
    setObjectName("NZOKCorrectionFinReportEditForm");
    (Note.TOTAL_PRICE() > Currency() ? rbDebit : rbCredit)->setChecked(true);
    const auto Changed = [this](bool IsNegative) {
        if (IsNegative)
            rbCredit->setChecked(true);
    };
    const auto Stored = [&](const QString& Part) {
        const auto Of = [&](const char* Column) {
            return WithoutItsSign(Note.property(qPrintable(Part + Column)).value<Currency>());
        };
        return TReportItems::TAmounts{Of("TYPE2_PRICE"), Of("TYPE1_PRICE"), Of("TYPE3_PRICE")};
    };
    const bool HasPatientsShare =
        FCorrected.First < CutoverDate20090601 || FCorrected.First >= CutoverDate20130101;
    TLayoutRows Rows = NumbersOf(Note, "Към фин. отчет номер:");
    Rows.push_back({rbCredit, rbDebit, Toolbar({acCalculateData})});
    const auto Add = [&](const QString& Title, const QString& Prefix, const QString& Part) {
        FItems.push_back(new TReportItems(Prefix, HasPatientsShare, Changed));
        FItems.back()->Show(Stored(Part));
        Rows.push_back({Group(Title, {{FItems.back()}})});
    };
    if (FIsInParts) {
        Add("Част 1  Лек. прод. и диет. храни за спец. медицински цели за домашно лечение, заплащани от НЗОК",
            "P1", "PART1_");
        Add("Част 2  Медицински изделия, глюкомери и тест ленти, заплащани от НЗОК", "P2", "PART2_");
    } else {
        Add("Общо по част 1 и част 2", "", "");
    }
    Rows.push_back({acConfirm, acCancel});
    Lay(Rows);
    acCalculateData->setVisible(FIsInParts);
}

void TNZOKCorrectionFinReportEditForm::acCalculateDataExecute()
{
    const TFundClaim Refused(DM->MainTransaction, FCorrected.First, FCorrected.Last, TFundClaim::OnlyStorned,
                             TFundClaim::AsReported);
    for (const int Part : {1, 2}) {
        const TClaimSums Sums = Refused.Sums(TFundClaim::Of(Part, PatientsOf(FCorrected.No)));
        // What other notes to the same document have already taken back.
        const QVariantList Earlier =
            GetQueryValue(
                QString(R"(SELECT SUM(PART%1_TYPE2_PRICE), SUM(PART%1_TYPE1_PRICE), SUM(PART%1_TYPE3_PRICE)
                           FROM RZOK_COR_INVOICE
                           WHERE RZOK_INVOICE_ID = :CORRECTED AND ID <> :ID AND TOTAL_PRICE < 0)")
                    .arg(Part),
                {{"CORRECTED", FCorrected.ID}, {"ID", FNote.ID()}})
                .toList();
        const auto Left = [&](Currency Sum, int At) {
            return std::max(Sum + Earlier.value(At).value<Currency>(), Currency());
        };
        FItems[Part - 1]->Show({Left(Sums.Paid - Sums.Fund, 0), Left(Sums.Fund, 1), Left(Sums.Fees, 2)});
    }
}

void TNZOKCorrectionFinReportEditForm::acConfirmExecute()
{
    const int Sign = rbCredit->isChecked() ? -1 : 1;
    const auto Store = [&](const QString& Part, const TReportItems::TAmounts& Amounts) {
        const std::pair<const char*, Currency> Columns[] = {{"TYPE1_PRICE", Amounts.Fund},
                                                            {"TYPE2_PRICE", Amounts.Patient},
                                                            {"TYPE3_PRICE", Amounts.Fees},
                                                            {"TOTAL_PRICE", Amounts.Owed()},
                                                            {"TOTAL_PRICE_VAT", {}}};
        for (const auto& [Column, Amount] : Columns)
            FNote.setProperty(qPrintable(Part + Column), QVariant::fromValue(Amount * Sign));
    };
    if (FIsInParts) {
        Store("PART1_", FItems[0]->Amounts());
        Store("PART2_", FItems[1]->Amounts());
    }
    Store("", FIsInParts ? FItems[0]->Amounts() + FItems[1]->Amounts() : FItems[0]->Amounts());
    CloseWith(mrOk);
}

bool EditNoteAmounts(TNZOKCorrectionInvoice& Note)
{
    return (ReportsWithInvoices() ? TNZOKCorrectionInvoiceEditForm(Note).ShowModal()
                                  : TNZOKCorrectionFinReportEditForm(Note).ShowModal()) == mrOk;
}
