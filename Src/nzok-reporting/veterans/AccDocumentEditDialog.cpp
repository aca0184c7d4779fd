#include "Src/nzok-reporting/veterans/AccDocumentEditDialog.h"

#include "Library/DVObjectDataSet/ObjectView.h"
#include "Src/core/Messages.h"
#include "Src/nzok-reporting/veterans/AccDocument.h"
#include "Src/shared-ui/lists/DownOnEnter.h"

#include <QLabel>

TAccDocumentEditDialog::TAccDocumentEditDialog(TAccDocument& Note, const TAccDocument& Invoice,
                                               QWidget* Owner)
    : TTVNForm("Фактура", Owner), FNote(Note)
{
    setObjectName("AccDocumentEditDialog");
    TObjectView& Lines = ShowObjects(*dgrItems, Note.Items);
    const auto IsTaken = std::make_shared<bool>(true);
    DownOnEnter(*dgrItems, [IsTaken] { return std::exchange(*IsTaken, true); });
    Lines.BeforePost = [&Lines, IsTaken] {
        const Currency Invoiced = Lines["ITEM_TOTAL"].AsCurrency();
        *IsTaken = Lines["ITEM_TOTAL_COR"].AsCurrency() >= -Invoiced;
        if (*IsTaken)
            return;
        ShowError("Стойността не може да превишава стойността в оригиналния документ!");
        Lines["ITEM_TOTAL_COR"] = -Invoiced;
    };
    const auto Named = [](const TAccDocument& Document) {
        return QString("%1 / %2")
            .arg(Document.InvoiceNo(), 10, 10, QChar('0'))
            .arg(Document.InvoiceDate().toString("dd.MM.yyyy"));
    };
    Lay({{"Кредитно / дебитно известие No :", new QLabel(Named(Note))},
         {"към фактура No:", new QLabel(Named(Invoice))},
         {dgrItems},
         {acConfirm, acCancel}});
    resize(fontMetrics().averageCharWidth() * 100, fontMetrics().height() * 18);
    dgrItems->SetCurrentField("ITEM_TOTAL_COR");
    dgrItems->setFocus();
}

void TAccDocumentEditDialog::acConfirmExecute()
{
    dgrItems->DataSet()->CheckBrowse();
    bool Credits = false, Debits = false;
    for (const TAccDocumentItem& Item : FNote.Items) {
        Credits = Credits || Item.ITEM_TOTAL() < Currency();
        Debits = Debits || Item.ITEM_TOTAL() > Currency();
    }
    if (Credits && Debits)
        throw EError("Корекциите трябва да бъдат или само кредитни или само дебитни.");
    CloseWith(mrOk);
}
