#include "Src/shared-ui/choosing/DocumentNoForm.h"

#include <climits>

TDocumentNoForm::TDocumentNoForm(const TDocumentLookup& Documents, QWidget* Owner)
    : TTVNForm("Избор на документ", Owner),
      FDocuments(Documents),
      FNumbers(CreateQuery(Documents.Sql, Documents.Params))
{
    edDocumentNo->setRange(1, INT_MAX);
    edDocumentNo->setButtonSymbols(QSpinBox::NoButtons);
    edDocumentNo->setValue(NextNo());
    connect(edDocumentNo, &QSpinBox::valueChanged, this, [this] { ShowState(); });
    Lay({{"&Номер:", edDocumentNo, acSelect}, {"", lblState}, {acConfirm, acCancel}});
    acConfirm->setShortcuts(acConfirm->shortcuts() << (Qt::CTRL | Qt::Key_Return));
    ShowState();
    edDocumentNo->setFocus();
    edDocumentNo->selectAll();
}

int TDocumentNoForm::NextNo() const
{
    FNumbers->Open();
    FNumbers->SortBy(QString::number(FNumbers->FieldIndex(FDocuments.KeyField) + 1) + " DESC NULLS LAST");
    return FNumbers->IsEmpty() ? 1 : FNumbers->Field(FDocuments.KeyField).AsInteger() + 1;
}

bool TDocumentNoForm::Exists() const
{
    FNumbers->SetFilter({{{FDocuments.KeyField}, EIs::OneOf, QVariantList{edDocumentNo->value()}}});
    return !FNumbers->IsEmpty();
}

void TDocumentNoForm::ShowState()
{
    lblState->setText(Exists() ? "Съществуващ документ" : "Нов документ");
}

void TDocumentNoForm::acSelectExecute()
{
    FDocuments.Current = edDocumentNo->value();
    if (const TPickedRow Document = ExecuteDocumentLookup(FDocuments, this)) {
        edDocumentNo->setValue(Document[FDocuments.KeyField].toInt());
        CloseWith(mrOk);
    }
}

std::optional<TDocumentNo> SelectDocumentNo(const TDocumentLookup& Documents, QWidget* Owner)
{
    TDocumentNoForm Form(Documents, Owner);
    if (Form.ShowModal() != mrOk)
        return {};
    return Form.Chosen();
}
