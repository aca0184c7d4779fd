#include "Src/sale/list/SaleListForm.h"

#include "Platform/forms/FormPart.h"
#include "Platform/grid/GridSearch.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/core/N18Mode.h"
#include "Src/core/named-settings/NamedSettings.h"
#include "Src/core/ProgramClock.h"
#include "Src/core/users/Session.h"
#include "Src/core/users/UserRights.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/counter/document/SaleDocument.h"
#include "Src/counter/saving/SaleRecords.h"
#include "Src/nomenclatures/articles/ArticleMarks.h"
#include "Src/settings/AppGeneralOptions.h"

#include <QGridLayout>

TSaleListForm::TSaleListForm(TSaleListRules Rules, QWidget* Owner)
    : TGridForm(Rules.Caption, Owner),
      FRules(std::move(Rules)),
      FMaySee(May(FRules.SeeRight)),
      FSales(CreateQuery({}))
{
    FSales->KeyFields = "SALE_ID";
    cbxSaleType->addItems({"Всички", "Всички без сторнирани (Н18)", "Само сторнирани (Н18)"});
    connect(cbxSaleType, &QComboBox::activated, this, [this] { Guarded([this] { LoadSales(true); }); });
    for (TDVObjectDateTimePicker* Picker : {dtpStart, dtpEnd}) {
        Picker->setKeyboardTracking(false);
        connect(Picker, &QDateTimeEdit::dateTimeChanged, this,
                [this] { Guarded([this] { LoadSales(false); }); });
    }
    SetUpActions();
}

bool TSaleListForm::May(int Right)
{
    return HasRight(Right);
}

void TSaleListForm::When(TAction* Action, std::function<bool()> Condition)
{
    Action->OnUpdate = [Action, Condition = std::move(Condition)] { Action->setEnabled(Condition()); };
}

void TSaleListForm::List(TGrid* Grid, const TLayoutRow& Filter, const std::vector<TAction*>& Buttons,
                         const std::vector<TAction*>& Menu)
{
    Grid->SetDataSet(FSales.get());
    ServeGrid(Grid);
    Grid->OnCell = [this](TGridCell& Cell) {
        PaintRow(Cell);
        if (N18Mode && Cell["N18_IS_STORNED"] == "T") {
            Cell.Background = QColor(200, 0, 0);
            Cell.Colour = Qt::white;
        } else if (N18Mode && Cell["N18_IS_STORNED"] == "P") {
            Cell.Background = QColor(255, 190, 190);
        }
    };
    for (TAction* Action : Menu)
        Action ? mnuSales.addAction(Action) : void(mnuSales.addSeparator());
    mnuSales.addSeparator();
    mnuSales.addActions({acFilter, acColumns, acExport});
    Grid->setContextMenuPolicy(Qt::CustomContextMenu);
    connect(Grid, &QWidget::customContextMenuRequested, this,
            [this, Grid](const QPoint& At) { mnuSales.popup(Grid->viewport()->mapToGlobal(At)); });

    TLayoutRow Kinds = Filter;
    if (N18Mode)
        Kinds.insert(Kinds.end(), {"Тип продажба :", cbxSaleType});
    else
        cbxSaleType->hide();
    panTop = Panel({{"Период от :", dtpStart, "до :", dtpEnd, SideButton(acRefresh)}, Kinds});
    auto* Column = new QVBoxLayout;
    Column->setSpacing(fontMetrics().height() / 4);
    for (TAction* Action : Buttons)
        Action ? Column->addWidget(SideButton(Action)) : Column->addSpacing(Column->spacing());
    Column->addStretch();
    Column->addWidget(SideButton(acClose));

    const bool IsListed = FMaySee || GeneralOptions->UseSalesDisplayPeriodRestrictedUser();
    Grid->setHidden(!IsListed);
    lblNoRights->setHidden(IsListed);
    lblNoRights->setAlignment(Qt::AlignCenter);
    auto* Places = new QGridLayout(this);
    Places->addWidget(panTop, 0, 0);
    Places->addWidget(IsListed ? static_cast<QWidget*>(Grid) : lblNoRights, 1, 0);
    Places->addLayout(Column, 0, 1, 2, 1);
    Places->setRowStretch(1, 1);
    Places->setColumnStretch(0, 1);
    lblNoRights->setFocusPolicy(Qt::StrongFocus); // without a widget that has the focus F5 wouldn't work
    FocusList();
    FitToColumns();
    FormStore.RestorePlacement();
    LoadSales(true);
}

TColumnWord TSaleListForm::SumOfKept(const QString& Field) const
{
    return FooterBy(
        [this, Field]() -> QVariant {
            if (!FSales->IsOpen() || FSales->HasMore())
                return "…";
            Currency Sum;
            for (int Row = 0; Row < FSales->KnownRows(); ++Row)
                Sum += FSales->Value(Row, FSales->FieldIndex(Field)).value<Currency>();
            return QVariant::fromValue(Sum);
        },
        "0.00");
}

QDateTime TSaleListForm::Start() const
{
    return dtpStart->Value();
}

QDateTime TSaleListForm::End() const
{
    const QDateTime Shown = dtpEnd->Value();
    return {Shown.date(), QTime(Shown.time().hour(), Shown.time().minute(), 59, 999)};
}

void TSaleListForm::SetDefaultPeriod()
{
    const QDateTime Now = N18Now();
    // The period goes on to the new day, also in a night shift.
    if (Now.date() != FToday && (FToday.isNull() || End().date() == FToday)) {
        dtpStart->SetValue(Now.date().startOfDay());
        dtpEnd->SetValue({Now.date(), QTime(23, 59)});
    }
    FToday = Now.date();
    const bool IsRestricted = !FMaySee && GeneralOptions->UseSalesDisplayPeriodRestrictedUser();
    panTop->setEnabled(!IsRestricted);
    if (IsRestricted) {
        dtpStart->SetValue(
            Now.addMSecs(-GeneralOptions->SalesDisplayPeriodRestrictedUser().msecsSinceStartOfDay()));
        dtpEnd->SetValue(Now);
    } else if (AppOptions->AdvancedOptions()->LimitSalesForLastHour()) {
        dtpStart->SetValue({Start().date(), QTime(std::max(Now.time().hour() - 1, 0), 0)});
        dtpEnd->SetValue({End().date(), Now.time()});
    }
}

void TSaleListForm::LoadSales(bool ResetPeriod)
{
    if (ResetPeriod)
        SetDefaultPeriod();
    if (!IsShown())
        return;
    QString Conditions = R"(S.SALE_DATE BETWEEN :START_DATE AND :END_DATE AND S.SALE_TYPE_ID + 0 = :SALE_TYPE
                            AND EXISTS (SELECT 1 FROM SALE_ITEM SI WHERE SI.SALE_ID = S.ID))";
    if (!May(FRules.AllSellersRight))
        Conditions += " AND S.USER_ID = :USER_ID";
    if (cbxSaleType->currentIndex() > 0)
        Conditions += " AND COALESCE(N18S.IS_STORNED, 'F') = :IS_STORNED";
    const QStringList Order = ServedGrid().SortExpressions();
    FSales->SetSql(Select(Conditions) + "\r\nORDER BY " +
                   (Order.isEmpty() ? "SALE_DOCUMENT_NO DESC" : Order.join(", ")));
    FSales->SetParam("START_DATE", Start());
    FSales->SetParam("END_DATE", End());
    FSales->SetParam("SALE_TYPE", FRules.SaleType);
    FSales->SetParam("USER_ID", GetCurrentUserID());
    FSales->SetParam("IS_STORNED", cbxSaleType->currentIndex() == 2 ? "T" : "F");
    FSales->IsOpen() ? FSales->Refresh() : FSales->Open();
}

void TSaleListForm::ShowNewestSale(bool IsEntered)
{
    LoadSales(true);
    if (IsEntered && HasRow() && ServedGrid().SortedBy().isEmpty())
        Sales().First();
    FocusList();
}

void TSaleListForm::FocusList()
{
    (IsShown() ? static_cast<QWidget*>(&ServedGrid()) : lblNoRights)->setFocus();
}

void TSaleListForm::DoAfterShow()
{
    if (!IsFutureSalesWarningOn())
        return;
    if (const QStringList Lines = ListFutureDatedSales(FRules.SaleType == stFreeSale); !Lines.isEmpty())
        ShowInfo(Lines.join("\r\n"));
}

// A scan begins a direct sale, except in the columns where it finds one. The drop-down lists above the rows
// keep the focus after a choice, and take no codes.
bool TSaleListForm::KeyPreview(QKeyEvent& Key)
{
    TGrid& Grid = ServedGrid();
    const QString Column = Grid.CurrentField();
    const bool Searches = Column == "CUSTOMER_BARCODE" || Column.startsWith("NRN_");
    const bool IsInField = IsShown() && !Grid.hasFocus() && !qobject_cast<QComboBox*>(focusWidget());
    TKeyPresses Scan = FScanner.See(Key);
    if (Scan.empty() || Searches || !acAdd->isEnabled() || IsInField)
        return TGridForm::KeyPreview(Key);
    Grid.Search().End();
    SellScanned(std::move(Scan));
    return true;
}

QColor SaleKindColour(int DrugTypeID, bool IsVeteranSale)
{
    const QColor Form = DrugFormColour(DrugTypeID);
    return !Form.isValid() && IsVeteranSale ? QColor(213, 226, 249) : Form;
}
