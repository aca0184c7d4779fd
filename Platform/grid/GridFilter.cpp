#include "Platform/grid/GridFilter.h"

#include "Platform/forms/Guard.h"
#include "Platform/grid/Grid.h"
#include "Platform/grid/GridModel.h"
#include "Platform/values/ProductCode.h"

#include <QHeaderView>
#include <QKeyEvent>
#include <QLineEdit>
#include <QUrlQuery>

namespace {

// Somebody who types "500" looks for a name or a code, not for what costs 2.5000.
bool HoldsWords(TFieldType Type)
{
    return Type == TFieldType::String || Type == TFieldType::Memo || Type == TFieldType::Integer ||
           Type == TFieldType::LargeInt;
}

} // namespace

TGridFilter::TGridFilter(TGrid* Grid, TGridModel* Model) : QWidget(Grid), FGrid(Grid), FModel(Model)
{
    hide();
    connect(Grid, &TGrid::ColumnsPlaced, this, &TGridFilter::Place);
}

void TGridFilter::SetActive(bool Active)
{
    if (Active == FActive)
        return;
    FActive = Active;
    setVisible(Active);
    if (!Active) {
        const bool HadFocus = isAncestorOf(focusWidget());
        Clear();
        if (HadFocus)
            FGrid->setFocus();
    }
    FGrid->updateGeometries();
}

void TGridFilter::FocusEdit(const QString& Field)
{
    const QString Wanted = Field.isEmpty() ? FGrid->CurrentField() : Field;
    QLineEdit* Found = nullptr;
    for (int At = 0; At < FModel->columnCount(); ++At) {
        QLineEdit* Each = FEdits.value(FModel->Column(At).Field);
        if (Each && !Each->isHidden() && (!Found || FModel->Column(At).Field == Wanted))
            Found = Each;
    }
    if (Found)
        Found->setFocus();
}

QString TGridFilter::Text(const QString& Field) const
{
    const QLineEdit* Edit = FEdits.value(Field);
    return Edit ? Edit->text() : QString();
}

void TGridFilter::SetText(const QString& Field, const QString& Text)
{
    SetActive(true);
    if (const int Column = FModel->ColumnIndex(Field); Column >= 0)
        Edit(Column)->setText(Text);
    Wait();
}

void TGridFilter::Clear()
{
    if (!HasTexts())
        return;
    for (QLineEdit* Edit : std::as_const(FEdits))
        Edit->clear();
    Apply();
}

QString TGridFilter::Description() const
{
    QStringList Texts;
    for (const TGridColumn& Column : FModel->Columns())
        if (const QString Typed = Text(Column.Field).trimmed(); !Typed.isEmpty())
            Texts += QString(Column.Title).replace('|', ' ') + ": " + Typed;
    return Texts.join(", ");
}

QString TGridFilter::SaveTexts() const
{
    QUrlQuery Saved;
    for (const TGridColumn& Column : FModel->Columns())
        if (const QString Typed = Text(Column.Field); !Typed.isEmpty())
            Saved.addQueryItem(Column.Field, QUrl::toPercentEncoding(Typed));
    return Saved.query();
}

void TGridFilter::RestoreTexts(const QString& Saved)
{
    for (const auto& [Field, Typed] : QUrlQuery(Saved).queryItems())
        SetText(Field, QUrl::fromPercentEncoding(Typed.toLatin1()));
    if (!IsEmpty())
        Apply();
}

bool TGridFilter::HasTexts() const
{
    return std::any_of(FEdits.begin(), FEdits.end(),
                       [](const QLineEdit* Edit) { return !Edit->text().isEmpty(); });
}

bool TGridFilter::IsFiltered(int Column) const
{
    const TGridColumn& Described = FModel->Column(Column);
    return Described.IsFiltered && Described.Pictures.empty() && FModel->FieldIndex(Column) >= 0 &&
           FModel->FieldType(Column) != TFieldType::Blob && !FGrid->isColumnHidden(Column);
}

// Columns that show names in place of their values are narrowed by these names.
std::optional<TRowFilter> TGridFilter::ColumnFilter(int Column, const QString& Text) const
{
    const TGridColumn& Described = FModel->Column(Column);
    TPickList Names = Described.PickList;
    if (FModel->IsCheckBox(Column)) {
        const bool IsFlag = FModel->FieldType(Column) != TFieldType::Boolean;
        Names = {{IsFlag ? QVariant("T") : QVariant(true), "да"},
                 {IsFlag ? QVariant("F") : QVariant(false), "не"}};
    }
    if (Names.empty()) {
        const bool IsBarcode = Described.Field.contains("BARCODE", Qt::CaseInsensitive);
        return ReadFilter(FGrid->DataSet()->FieldDefs()[FModel->FieldIndex(Column)],
                          IsBarcode ? ProductCodeOrText(Text) : Text);
    }
    QVariantList Values;
    for (const auto& [Value, Name] : Names)
        if (Name.contains(Text.trimmed(), Qt::CaseInsensitive))
            Values += Value;
    return TRowFilter{{{Described.Field}, EIs::OneOf, Values}};
}

QStringList TGridFilter::FoundFirst(const QString& Word) const
{
    const bool IsNumber = std::all_of(Word.begin(), Word.end(), [](QChar Char) { return Char.isDigit(); });
    QStringList Fields;
    for (int Column = 0; Column < FModel->columnCount(); ++Column)
        if (FModel->Column(Column).FoundFirst == (IsNumber ? EWords::Numbers : EWords::Names))
            Fields += FModel->Column(Column).Field;
    return Fields;
}

TRowFilter TGridFilter::Conditions() const
{
    TRowFilter Filter;
    QStringList Searched;
    for (int Column = 0; Column < FModel->columnCount(); ++Column) {
        if (!IsFiltered(Column))
            continue;
        const QString& Field = FModel->Column(Column).Field;
        if (HoldsWords(FModel->FieldType(Column)) && !FModel->IsCheckBox(Column) &&
            FModel->Column(Column).PickList.empty())
            Searched += Field;
        if (const QString Typed = Text(Field); !Typed.trimmed().isEmpty())
            if (const auto More = ColumnFilter(Column, Typed))
                Filter.insert(Filter.end(), More->begin(), More->end());
    }
    if (Searched.isEmpty())
        return Filter;
    TRowFilter Words = WordsFilter(Searched, ProductCodeOrText(FWords));
    const auto Wanted =
        std::find_if(Words.begin(), Words.end(), [](const TRowCondition& Word) { return !Word.ByNone; });
    if (Wanted != Words.end())
        Wanted->First = FoundFirst(Wanted->Value.toString());
    Filter.insert(Filter.end(), Words.begin(), Words.end());
    return Filter;
}

bool TGridFilter::IsWaiting() const
{
    return FTyping.isActive() || (FGrid->DataSet() && FGrid->DataSet()->IsFiltering());
}

void TGridFilter::Apply()
{
    Apply(&TDataSet::SetFilter);
}

void TGridFilter::Apply(void (TDataSet::*Set)(const TRowFilter& Filter))
{
    FTyping.stop();
    TDataSet* Rows = FGrid->DataSet();
    if (!Rows || !Rows->IsOpen() || !Rows->CanFilter())
        return;
    (Rows->*Set)(Conditions());
    emit Applied();
}

void TGridFilter::timerEvent(QTimerEvent*)
{
    Guarded([this] { Apply(&TDataSet::SetFilterSoon); });
}

QSize TGridFilter::sizeHint() const
{
    return QSize(0, fontMetrics().height() + 8);
}

QLineEdit* TGridFilter::Edit(int Column)
{
    const QString& Field = FModel->Column(Column).Field;
    QLineEdit*& Result = FEdits[Field];
    if (Result)
        return Result;
    Result = new QLineEdit(this);
    Result->setObjectName("ed" + QString(Field).remove('.'));
    Result->installEventFilter(this);
    Result->setToolTip("Показва само редовете, които съдържат написаното.\n"
                       "Числа и дати: 10-20, >5, 05.2024, 01.05.2024-15.05.2024\n"
                       "Esc показва всички.");
    connect(Result, &QLineEdit::textEdited, this, [this] { Wait(); });
    emit EditMade(*Result);
    return Result;
}

// Puts each edit under its title and hides those of columns out of sight. Tab follows the columns. While the
// data set is closed no edit is made: its window may be going, and takes none any more.
void TGridFilter::Place()
{
    if (!FActive)
        return;
    const QHeaderView* Header = FGrid->horizontalHeader();
    const bool HasRows = FGrid->DataSet() && FGrid->DataSet()->IsOpen();
    QWidget* Before = nullptr;
    for (int At = 0; At < Header->count(); ++At) {
        const int Column = Header->logicalIndex(At);
        const int Left = Header->sectionViewportPosition(Column), Width = Header->sectionSize(Column);
        const bool IsSeen = IsFiltered(Column) && Left < width() && Left + Width > 0;
        QLineEdit* Each = IsSeen && HasRows ? Edit(Column) : FEdits.value(FModel->Column(Column).Field);
        if (!Each)
            continue;
        Each->setGeometry(Left, 0, Width, height());
        Each->setVisible(IsSeen);
        if (Before)
            setTabOrder(Before, Each);
        Before = Each;
    }
}

std::function<void()> TGridFilter::ActionFor(int Key)
{
    if (Key == Qt::Key_Return || Key == Qt::Key_Enter || Key == Qt::Key_Down)
        return [this] {
            if (IsWaiting())
                Apply();
            FGrid->setFocus();
        };
    if (Key == Qt::Key_Escape && HasTexts())
        return [this] { Clear(); };
    return {};
}

bool TGridFilter::eventFilter(QObject*, QEvent* Event)
{
    if (Event->type() != QEvent::ShortcutOverride && Event->type() != QEvent::KeyPress)
        return false;
    const auto Action = ActionFor(static_cast<QKeyEvent*>(Event)->key());
    if (!Action)
        return false;
    Event->accept();
    if (Event->type() == QEvent::KeyPress)
        Guarded(Action);
    return true;
}
