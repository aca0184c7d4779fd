#include "Src/sale/corrections/N18StornoSaleForm.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/core/users/UserRights.h"
#include "Src/counter/saving/SaleInvoice.h"
#include "Src/fiscal/windows/N18Messages.h"

TN18StornoSaleForm::TN18StornoSaleForm(TSaleCorrection& Note, QWidget* Owner)
    : TCorrectionLinesForm("Сторно", Note, Owner)
{
    lblStornoSaleDescription->setText(Description());
    lblStornoSaleDescription->setStyleSheet("font-weight: bold");
    dgrItems->Change("DELTA_PRICE", Hidden(), Optional(false));
    const bool IsEditable = Note.IsNew() && !Note.IsOfPrescription();
    if (IsEditable)
        LetEdit({"DELTA_QUANTITY"});
    acStornAll->setToolTip("Сторнирай всички позиции");
    acStornAll->OnUpdate = [this] { acStornAll->setEnabled(FNote.IsNew()); };
    acAddGS1Barcode->OnUpdate = [this] {
        acAddGS1Barcode->setEnabled(FNote.IsNew() && CurrentItem() &&
                                    CurrentItem()->Line.Article.EMVS_PRODUCT());
    };

    TLayoutRows Rows{{lblStornoSaleDescription}, {dgrItems}, {acStornAll, acAddGS1Barcode, acOk, acCancel}};
    if (IsEditable)
        Rows.insert(Rows.begin() + 1,
                    {"Количество със знак минус връща стока. Shift+Enter сторнира всички позиции."});
    Lay(Rows);
}

QString TN18StornoSaleForm::Description() const
{
    const TSaleDocument& Sale = FNote.Sale();
    QString Text;
    if (Sale.InvoiceNo().isNull()) {
        const QStringList Kinds{"", "продажба", "рецепта-опиати", "рецепта-ветеран", "рецепта"};
        const QVariantList Numbers =
            GetQueryValue(R"(SELECT 0, S.DOCUMENT_NO, D.SALE_DOC_NO, V.PRESCRIPTION_NO, P.PRESCRIPTION_NO
                             FROM SALE S
                             LEFT JOIN DRUG_SALE D ON D.ID = S.ID
                             LEFT JOIN PRESCRIPTION_SALE V ON V.ID = S.ID
                             LEFT JOIN PRESCRIPTION P ON P.ID = S.ID
                             WHERE S.ID = :ID)",
                          {{"ID", Sale.ID()}})
                .toList();
        const bool IsRegistered = !Sale.N18Document.N18UNP().isEmpty();
        Text = Format("Сторно към %s No %s / %s",
                      {Kinds[FNote.SaleKind()], Numbers.value(FNote.SaleKind()).toString(),
                       FormatDateTime("dd.mm.yyyy",
                                      IsRegistered ? Sale.N18Document.N18RegisterDate() : Sale.SaleDate())});
    } else {
        Text = Format("Кредитно известие No %.10d към фактура No %.10d / %s",
                      {FNote.IsNew() ? PeekInvoiceNo() : FNote.InvoiceNo.toLongLong(), Sale.InvoiceNo(),
                       FormatDateTime("dd.mm.yyyy", Sale.InvoiceDate())});
    }
    return Sale.N18Document.N18UNP().isEmpty() ? Text : Text + " УНП " + Sale.N18Document.N18UNP();
}

TProductCheck TN18StornoSaleForm::ProductCheck(int ArticleID) const
{
    return AskingProductCheck(ArticleID, HasRight(raEditArticles));
}

bool TN18StornoSaleForm::CloseQuery(int& Result)
{
    if (Result != mrOk && FNote.IsModified() &&
        !AskN18("Направени са промени по документа.\nСигурни ли сте, че желаете да бъдат отказани?"))
        return false;
    return TCorrectionLinesForm::CloseQuery(Result);
}

void TN18StornoSaleForm::acStornAllExecute()
{
    if (Confirm("Сигурни ли сте, че желаете всички позиции да бъдат сторнирани?"))
        StornoAll();
}
