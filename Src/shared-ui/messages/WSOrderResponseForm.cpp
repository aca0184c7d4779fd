#include "Src/shared-ui/messages/WSOrderResponseForm.h"

#include "Src/shared-ui/messages/SealedBrowser.h"

void TWSOrderResponseForm::ShowResponse(const QString& Html, const QString& Caption)
{
    TWSOrderResponseForm Form(Caption.isEmpty() ? "Отговор" : Caption);
    auto* Page = Form.TakeControl("wbResponse", new TSealedBrowser);
    Page->setHtml(Html);
    Form.Lay({{Page}, {Form.acClose}});
    Form.resize(QSize(54, 30) * Form.fontMetrics().height());
    Form.ShowModal();
}
