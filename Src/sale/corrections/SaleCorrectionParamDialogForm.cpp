#include "Src/sale/corrections/SaleCorrectionParamDialogForm.h"

#include "Src/core/Messages.h"
#include "Src/core/N18Mode.h"
#include "Src/counter/saving/SaleInvoice.h"
#include "Src/counter/saving/SaleRecords.h"
#include "Src/partners/Partners.h"
#include "Src/sale/corrections/CreditNotes.h"
#include "Src/sale/corrections/SaleCorrection.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/shared-ui/choosing/DocumentLookup.h"

#include <QRegularExpressionValidator>

namespace {

TDocumentLookup RetailSalesLookup(const QString& Condition)
{
    return {.Caption = "Директни продажби",
            .Key = "SaleSelect",
            .Sql =
                QString(R"(SELECT S.ID, S.DOCUMENT_NO, S.SALE_DATE, S.INVOICE_NO, S.INVOICE_DATE, S.IS_TAXED
                           FROM SALE S
                           WHERE %1
                             AND NOT EXISTS (SELECT ID FROM DRUG_SALE WHERE ID = S.ID)
                             AND NOT EXISTS (SELECT ID FROM PRESCRIPTION WHERE ID = S.ID)
                           ORDER BY S.SALE_TYPE_ID DESC, S.DOCUMENT_NO DESC)")
                    .arg(Condition),
            .Columns = {{"DOCUMENT_NO", "Номер", 9},
                        {"SALE_DATE", "Дата", 17},
                        {"INVOICE_NO", "Фактура|номер", 12, "0000000000"},
                        {"INVOICE_DATE", "Фактура|дата", 11, "dd.mm.yyyy"}}};
}

// Raises the reason when the sale may get no credit note.
void CheckCorrectable(const TPickedRow& Sale)
{
    if (const int Earlier = GetFirstCorrectionNo(Sale["ID"].toInt());
        Earlier > 0 && !GeneralOptions->AllowSecondarySaleCor())
        throw EError(Format(
            "Към тази %s съществува вече направена корекция (корекционна разписка Но. %u)!\n"
            "Не се допуска направата на повече от една корекция.\n%s",
            {Sale["INVOICE_NO"].isNull() ? "продажба" : "фактура", Earlier,
             N18Mode
                 ? "Сторнирайте останалото с F8 в списъка с продажби, или включете \"Може да се коригира вече "
                   "коригирана продажба\" в общите настройки."
                 : "Редактирайте корекционната разписка."}));
    CheckPointsOfSale(Sale["ID"].toInt());
}

QString DescribeCorrection(const TPickedRow& Sale)
{
    if (Sale["INVOICE_NO"].isNull())
        return "Рекламация\nКъм тази продажба няма издадена фактура. "
               "В този случай корекционният документ също не носи номер на фактура.";
    const bool IsTaxed = Sale["IS_TAXED"] == "T";
    return Format(
        "%s известие\nКъм тази продажба има издадена фактура. В този случай всякаква корекция се прави чрез "
        "издаване на %sкредитно известие, носещо следващ номер на фактура: %10.10u.",
        {IsTaxed ? "Данъчно кредитно" : "Кредитно", IsTaxed ? "данъчно " : "", PeekInvoiceNo()});
}

} // namespace

TSaleCorrectionParamDialogForm::TSaleCorrectionParamDialogForm(TSaleCorrection& Note, QWidget* Owner)
    : TTVNForm("Корекция/Рекламация/Кредитно известие", Owner), FNote(Note)
{
    FormStore.StoredProps = sfpLeft | sfpTop;
    edSale->setToolTip("Въведете номерът на документа или номерът на фактурата на продажбата");
    edSale->setValidator(new QRegularExpressionValidator(QRegularExpression("[0-9]{0,10}"), this));
    edSale->OnValueChanged = [this](const QVariant&, const QVariant& Typed) { FindSale(Typed.toString()); };
    acSelectSale->setToolTip("Избор на фактура / продажба");
    memRemark->setToolTip("Забележка към кредитното известие");
    memRemark->setMaxLength(200);
    lblDescription->setWordWrap(true);
    lblDescription->setAlignment(Qt::AlignTop);
    lblDescription->setMinimumSize(fontMetrics().horizontalAdvance('0') * 64,
                                   fontMetrics().lineSpacing() * 4);
    acSespa->setVisible(GeneralOptions->WholeSalerMode());
    ForgetSale();

    Lay({{"Номер:", QString::number(Note.DocumentNo)},
         {"Дата:", FormatDateTime("dd.mm.yyyy", Note.DocumentDate)},
         {"Продажба:", edSale, acSelectSale},
         {"Забележка:", memRemark},
         {lblDescription},
         {acSespa, acOk, acCancel}});
}

bool TSaleCorrectionParamDialogForm::Execute()
{
    if (ShowModal() != mrOk)
        return false;
    FNote.Remark = memRemark->text();
    FNote.PrepareForSale(FSaleID);
    return true;
}

void TSaleCorrectionParamDialogForm::ForgetSale()
{
    FSaleID = -1;
    lblDescription->setText("Описание на операцията ...");
}

// Finds sales by their own number and by that of their invoice. When both find one, the user chooses.
void TSaleCorrectionParamDialogForm::FindSale(const QString& Typed)
{
    ForgetSale();
    const qint64 Number = Typed.toLongLong();
    if (Number == 0)
        return;
    TDocumentLookup Lookup = RetailSalesLookup(
        "(S.SALE_TYPE_ID = 1 AND S.DOCUMENT_NO = :DOCUMENT_NO OR S.SALE_TYPE_ID + 0 = 1 AND S.INVOICE_NO = :INVOICE_NO)");
    Lookup.Params = {{"DOCUMENT_NO", Number > INT_MAX ? -1 : Number}, {"INVOICE_NO", Number}};
    Lookup.Quiet = true;
    const TPickedRow Sale = ExecuteDocumentLookup(Lookup, this);
    if (Sale.Outcome() == ELookupOutcome::NothingFound)
        throw EError(
            Format("Не е намерена директна продажба с номер на документ %u или номер на фактура %10.10u",
                   {Number, Number}));
    if (!Sale)
        throw EAbort();
    TakeSale(Sale);
}

void TSaleCorrectionParamDialogForm::acSelectSaleExecute()
{
    TDocumentLookup Lookup = RetailSalesLookup("S.SALE_TYPE_ID = 1");
    if (FSaleID >= 0)
        Lookup.Current = FSaleID;
    const TPickedRow Sale = ExecuteDocumentLookup(Lookup, this);
    if (!Sale)
        return;
    ForgetSale();
    edSale->SetValue({});
    TakeSale(Sale);
    edSale->SetValue(Sale["DOCUMENT_NO"].toString());
    memRemark->setFocus();
}

void TSaleCorrectionParamDialogForm::TakeSale(const TPickedRow& Sale)
{
    CheckCorrectable(Sale);
    FSaleID = Sale["ID"].toInt();
    lblDescription->setText(DescribeCorrection(Sale));
}

void TSaleCorrectionParamDialogForm::acSespaExecute()
{
    EditSespaSaleCorrectionInfo(FNote.SespaSaleCorTypeID);
}

void TSaleCorrectionParamDialogForm::acOkExecute()
{
    if (FSaleID >= 0)
        return CloseWith(mrOk);
    ShowError("Не е избрана продажба.\nИзберете продажба/фактура която да коригирате.");
    edSale->setFocus();
}
