#include "Src/shared-ui/choosing/DocumentNoForm.h"

#include "Platform/values/Format.h"

#include <climits>

TDocumentNoForm::TDocumentNoForm(const TDocumentLookup& Documents, QWidget* Owner)
    : TTVNForm("Избор на документ", Owner), FDocuments(Documents)
{
    edDocumentNo->setRange(1, INT_MAX);
    edDocumentNo->setButtonSymbols(QSpinBox::NoButtons);
    edDocumentNo->setValue(NextNo());
    connect(edDocumentNo, &QSpinBox::valueChanged, this, [this] { ShowState(); });
    Lay({{"&Номер:", edDocumentNo, acSelect}, {"", lblState}, {acConfirm, acCancel}});
    ShowState();
    edDocumentNo->setFocus();
    edDocumentNo->selectAll();
}

// Who scans the first pack already would get a document with the number of its barcode.
bool TDocumentNoForm::KeyPreview(QKeyEvent& Key)
{
    if (!FScanner.See(Key).empty()) {
        edDocumentNo->setValue(NextNo());
        edDocumentNo->selectAll();
        throw EError("Сканираният код не е номер на документ. Потвърдете първо номера и сканирайте отново.");
    }
    if (!IsPlainEnter(Key))
        return false;
    acConfirm->Execute();
    return true;
}

int TDocumentNoForm::NextNo() const
{
    const auto Numbers = OpenQuery(FDocuments.Sql, FDocuments.Params);
    Numbers->SortBy(QString::number(Numbers->FieldIndex(FDocuments.KeyField) + 1) + " DESC NULLS LAST");
    return Numbers->IsEmpty() ? 1 : Numbers->Field(FDocuments.KeyField).AsInteger() + 1;
}

bool TDocumentNoForm::Exists() const
{
    const auto Found = CreateQuery(FDocuments.Sql, FDocuments.Params);
    Found->SetFilter({{{FDocuments.KeyField}, EIs::OneOf, QVariantList{edDocumentNo->value()}}});
    Found->Open();
    return !Found->IsEmpty();
}

void TDocumentNoForm::ShowState()
{
    FIsNew = !Exists();
    lblState->setText(FIsNew ? "Нов документ" : "Съществуващ документ");
}

// Since the user read it, another workstation may have given the number to a document, or deleted the one
// that had it.
void TDocumentNoForm::acConfirmExecute()
{
    const bool WasNew = FIsNew;
    ShowState();
    if (FIsNew && !WasNew)
        throw EError(Format("Документ номер %d междувременно е изтрит от друго работно място.",
                            {edDocumentNo->value()}));
    if (WasNew && !FIsNew)
        edDocumentNo->setValue(NextNo());
    CloseWith(mrOk);
}

void TDocumentNoForm::acSelectExecute()
{
    FDocuments.Current = edDocumentNo->value();
    if (const TPickedRow Document = ExecuteDocumentLookup(FDocuments, this)) {
        edDocumentNo->setValue(Document[FDocuments.KeyField].toInt());
        FIsNew = false;
        acConfirmExecute();
    }
}

std::optional<TDocumentNo> SelectDocumentNo(const TDocumentLookup& Documents, QWidget* Owner)
{
    TDocumentNoForm Form(Documents, Owner);
    if (Form.ShowModal() != mrOk)
        return {};
    return Form.Chosen();
}
