#include "Src/shared-ui/messages/WSOrderResponseForm.h"

#include <QTextBrowser>

namespace {

class TSealedBrowser : public QTextBrowser {
public:
    // An empty answer, not none: with none the document would look for the file itself.
    QVariant loadResource(int, const QUrl&) override { return QByteArray(""); }
};

} // namespace

void TWSOrderResponseForm::ShowResponse(const QString& Html, const QString& Caption)
{
    TWSOrderResponseForm Form(Caption.isEmpty() ? "Отговор" : Caption);
    auto* Page = Form.TakeControl("wbResponse", new TSealedBrowser);
    Page->setOpenLinks(false);
    Page->setHtml(Html);
    Form.Lay({{Page}, {Form.acClose}});
    Form.resize(QSize(54, 30) * Form.fontMetrics().height());
    Form.ShowModal();
}
