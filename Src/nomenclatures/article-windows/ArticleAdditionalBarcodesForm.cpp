#include "Src/nomenclatures/article-windows/ArticleAdditionalBarcodesForm.h"

#include "Platform/values/Errors.h"
#include "Src/core/Messages.h"
#include "Src/nomenclatures/articles/ArticleBarcodes.h"

#include <QClipboard>
#include <QGuiApplication>

TArticleAdditionalBarcodesForm::TArticleAdditionalBarcodesForm(int ArticleID, bool CanEdit, QWidget* Owner)
    : TGridForm("Допълнителни баркодове", Owner),
      FArticleID(ArticleID),
      FBarcodes(OpenQuery("SELECT BARCODE FROM ARTICLE_BARCODE WHERE ARTICLE_ID = :ID ORDER BY BARCODE",
                          {{"ID", ArticleID}}))
{
    FBarcodes->KeyFields = "BARCODE";
    dgrAdditionalBarcodes->SetDataSet(FBarcodes.get());
    connect(dgrAdditionalBarcodes, &TGrid::DoubleClicked, this, [this] { CopyBarcode(); });
    acAdd->SetSuspended(!CanEdit);
    acDelete->OnUpdate = [this, CanEdit] { acDelete->setEnabled(CanEdit && !FBarcodes->IsEmpty()); };
    Lay({{Toolbar({acAdd, acDelete})}, {dgrAdditionalBarcodes}, {acClose}});
    ServeGrid(dgrAdditionalBarcodes);
    FitToColumns();
    dgrAdditionalBarcodes->setFocus();
}

void TArticleAdditionalBarcodesForm::acAddExecute()
{
    QString Scanned;
    if (!InputQueryWithIcon("Търсене по Баркод", "Моля, сканирайте баркода", Scanned))
        return;
    const QString Barcode = ReadBarcode(Scanned);
    if (Barcode.isEmpty())
        return;
    if (const QString Use = DescribeBarcodeUse(Barcode); !Use.isEmpty())
        throw EError(Use);
    if (!ConfirmBarcode(Barcode))
        return;
    AddAdditionalBarcode(Barcode, FArticleID);
    FBarcodes->Refresh();
    FBarcodes->Locate("BARCODE", Barcode);
}

void TArticleAdditionalBarcodesForm::acDeleteExecute()
{
    if (!ConfirmWithCare("Сигурни ли сте, че желаете да изтриете избрания баркод?"))
        return;
    DeleteAdditionalBarcode((*FBarcodes)["BARCODE"].AsString(), FArticleID);
    FBarcodes->Refresh();
}

void TArticleAdditionalBarcodesForm::CopyBarcode()
{
    QGuiApplication::clipboard()->setText((*FBarcodes)["BARCODE"].AsString());
    ShowInfo("Избраният баркод е копиран в паметта!");
}
