#include "Src/orders/sent/SentOrderForm.h"

#include "Platform/forms/Guard.h"
#include "Src/orders/distributor/AnswerForm.h"
#include "Src/orders/distributor/DistributorFile.h"

TAutoOrderPreviewForm::TAutoOrderPreviewForm(const QString& OrderName)
    : TGridForm("Заявка - " + OrderName),
      FLines({{"ARTICLE_ORVEL_ID", TFieldType::Integer},
              {"NZOK_CODE", TFieldType::String, 10},
              {"ARTICLE_CYR_NAME", TFieldType::String},
              {"QUANTITY", TFieldType::Integer}})
{
    memDenials->setReadOnly(true);
    memDenials->setLineWrapMode(QPlainTextEdit::NoWrap);
    memDenials->setFont(QFont("Courier New", 8));
    Lay({{dgrAutoOrderFileData}, {"Откази:"}, {memDenials}, {acPrintDenials, acClose}});
    FLines.Open();
    dgrAutoOrderFileData->SetDataSet(&FLines);
    ServeGrid(dgrAutoOrderFileData);
    FitToColumns();
    FormStore.RestorePlacement();

    Guarded([&] {
        for (const TFiledLine& Line : ReadOrderFile(OrderName))
            FLines.AppendRow({Line.Code.toInt(), Line.NZOKCode, Line.Name, Line.Ordered});
    });
    FLines.First();
    memDenials->setPlainText(ReadRefusals(OrderName));
}

void TAutoOrderPreviewForm::acPrintDenialsExecute()
{
    PrintOrderText(*memDenials, "ОТКАЗИ");
    CloseWith(mrOk);
}
