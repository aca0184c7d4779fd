#include "Src/sale/list/MultipleSalesByCustomerForm.h"

#include "Platform/forms/EnterKey.h"
#include "Platform/values/Format.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/core/users/Session.h"
#include "Src/core/users/UserRights.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/sale/list/MarkedSales.h"
#include "Src/sale/list/SaleListForm.h"

#include <QKeyEvent>
#include <QSplitter>

namespace {

const char HasGoodsLeft[] = R"(
    EXISTS (SELECT 1 FROM SALE_ITEM I
            WHERE I.SALE_ID = S.ID
              AND I.GIVEN_QUANTITY > (SELECT COALESCE(-SUM(K.DELTA_QUANTITY), 0) FROM SALE_COR_ITEM K
                                      WHERE K.SALE_ITEM_ID = I.ID)))";

// What a sale has given back, below 0. A prescription comes back only as a whole.
const char GivenBack[] = R"(
    COALESCE(IIF(S.SALE_TYPE_ID = 2,
                 (SELECT FIRST 1 F.REIMBURSED - F.TOTAL FROM SALE_COR WHERE SALE_ID = S.ID),
                 (SELECT SUM(B.TOTAL)
                  FROM SALE_COR N
                  LEFT JOIN SP_SALE_COR_TOTAL(N.ID) B ON TRUE
                  WHERE N.SALE_ID = S.ID)), 0))";

// The payment types 1, 5 and 13 are added up as cash, all others as through a bank. A sale that came back as
// a whole is listed, but not marked.
const QString SelectSalesOfPeriod = QString(R"(
    SELECT IIF(S.CUSTOMER_ID = :CUSTOMER_ID AND CAST(S.SALE_DATE AS DATE) = :SALE_DAY AND %1, 'T', 'F') IS_MARKED,
           S.ID, C.NAME CUSTOMER_NAME, S.DOCUMENT_NO SALE_DOCUMENT_NO, S.SALE_DATE,
           TRIM(CASE WHEN S.SALE_TYPE_ID = 2 THEN 'НЗОК' WHEN DS.ID IS NOT NULL THEN 'Опиати'
                     WHEN VS.IS_VETERAN_SALE = 'T' THEN 'Ветеран' ELSE 'Свободна' END) SALE_TYPE,
           CASE WHEN S.PAYMENT_TYPE_ID IN (1, 5, 13) THEN IIF(S.SALE_TYPE_ID = 2, F.TOTAL - F.REIMBURSED, T.TOTAL)
                ELSE (SELECT COALESCE(SUM(M.PAYMENT_AMOUNT), 0) FROM SALE_MIXED_PAYMENT M
                      WHERE M.SALE_ID = S.ID AND M.PAYMENT_TYPE_ID IN (1, 5, 13)) END
               + IIF(FN_REFUND_PAYMENT_TYPE(S.ID) IN (1, 5, 13), %2, 0) SALE_TOTAL,
           CASE WHEN S.PAYMENT_TYPE_ID NOT IN (1, 5, 13, 14) THEN IIF(S.SALE_TYPE_ID = 2, F.TOTAL - F.REIMBURSED, T.TOTAL)
                ELSE (SELECT COALESCE(SUM(M.PAYMENT_AMOUNT), 0) FROM SALE_MIXED_PAYMENT M
                      WHERE M.SALE_ID = S.ID AND M.PAYMENT_TYPE_ID NOT IN (1, 5, 13)) END
               + IIF(FN_REFUND_PAYMENT_TYPE(S.ID) IN (1, 5, 13), 0, %2) SALE_TOTAL_BANK,
           CASE WHEN NOT %1 THEN 0 WHEN S.SALE_TYPE_ID = 2 THEN F.REIMBURSED
                WHEN T.REIMBURSED = 0 THEN 0
                ELSE T.REIMBURSED + (SELECT COALESCE(SUM(VETERAN), 0)  -- of what came back
                                     FROM SP_SPR_STAT_NA_PRODAVBITE(S.SALE_DATE, DATE '9999-12-31', TRUE, S.ID, FALSE))
                END REIMBURSATION_TOTAL,
           PT.NAME SALE_PAYMENT_TYPE_NAME, U.NAME SALE_USER_NAME, COALESCE(S.IS_TICKET_PRINTED, 'F') IS_TICKET_PRINTED,
           COALESCE(P.PRESCRIPTION_NO, DS.SALE_DOC_NO, PS.PRESCRIPTION_NO) PRESCRIPTION_NO,
           COALESCE(P.PRESCRIPTION_DATE, DS.PRESCRIPTION_DATE, PS.PRESCRIPTION_DATE) PRESCRIPTION_DATE,
           COALESCE(NP.NAME, ND.NAME) PRESCRIPTION_TYPE, P.PRESCRIPTION_TYPE_ID, P.PART_ID PRESCRIPTION_PART_ID,
           DS.DRUG_TYPE_ID, VS.IS_VETERAN_SALE
    FROM SALE S
    LEFT JOIN SP_SALE_TOTAL(S.ID) T ON TRUE
    LEFT JOIN SP_PURCHASE_VALUE(S.ID) F ON TRUE
    LEFT JOIN CUSTOMER C ON C.ID = S.CUSTOMER_ID
    LEFT JOIN N_PAYMENT_TYPE PT ON PT.ID = S.PAYMENT_TYPE_ID
    LEFT JOIN APP_USER U ON U.ID = S.USER_ID
    LEFT JOIN PRESCRIPTION P ON P.ID = S.ID
    LEFT JOIN N_PRESCRIPTION_TYPE NP ON NP.ID = P.PRESCRIPTION_TYPE_ID
    LEFT JOIN DRUG_SALE DS ON DS.ID = S.ID
    LEFT JOIN N_DRUG_TYPE ND ON ND.ID = DS.DRUG_TYPE_ID
    LEFT JOIN PRESCRIPTION_SALE PS ON PS.ID = S.ID
    LEFT JOIN VETERAN_SALE VS ON VS.ID = S.ID
    WHERE S.SALE_DATE BETWEEN :START_DATE AND :END_DATE
      AND EXISTS (SELECT 1 FROM SALE_ITEM SI WHERE SI.SALE_ID = S.ID)
      AND (S.USER_ID = :USER_ID OR S.SALE_TYPE_ID + 0 IN (:FREE_OF_OTHERS, :FUND_OF_OTHERS))
    ORDER BY S.SALE_DATE DESC)")
                                        .arg(HasGoodsLeft, GivenBack);

void PaintSaleKind(TGridCell& Cell)
{
    static const QHash<int, QColor> OfTypes = {
        {1, Qt::white}, {2, QColor(255, 255, 215)}, {5, QColor(210, 255, 210)}, {6, QColor(245, 216, 197)}};
    static const QHash<int, QColor> OfParts = {
        {1, QColor(245, 216, 197)}, {2, QColor(249, 213, 226)}, {3, QColor(213, 226, 249)}};
    Cell.Background =
        OfTypes.value(Cell["PRESCRIPTION_TYPE_ID"].toInt(),
                      SaleKindColour(Cell["DRUG_TYPE_ID"].toInt(), Cell["IS_VETERAN_SALE"] == "T"));
    if (AppOptions->ShowColorForChronicPrescrPart())
        Cell.Background = OfParts.value(Cell["PRESCRIPTION_PART_ID"].toInt(), Cell.Background);
}

} // namespace

TGridColumns TMultipleSalesByCustomerForm::Columns(bool WithSums)
{
    const QString Leva = R"(0.00 "лв.")";
    TGridColumns Result = {
        {"SALE_TYPE", "Данни за продажби|Тип", 8},
        {"CUSTOMER_NAME", "Данни за продажби|Име на клиент", 15},
        {"SALE_DOCUMENT_NO", "Данни за продажби|Номер", 6},
        {"SALE_DATE", "Данни за продажби|Дата/час", 14, "dd.mm.yyyy hh:nn"},
        {"PRESCRIPTION_NO", "Данни за рецепти|Номер", 6},
        {"PRESCRIPTION_DATE", "Данни за рецепти|Дата", 11, R"(dd.mm.yyyy "г.")"},
        {"PRESCRIPTION_TYPE", "Данни за рецепти|Тип", 11},
        {"IS_TICKET_PRINTED", "Фиск. бон", 6, PickList({{"T", "Да"}, {"F", "Не"}})},
        {"SALE_TOTAL", "Сума (лв)|В брой", 10, Leva},
        {"REIMBURSATION_TOTAL", "Сума (лв)|Реимб.", 10, Leva},
        {"SALE_TOTAL_BANK", "Сума (лв)|Банково", 10, Leva},
        {"SALE_PAYMENT_TYPE_NAME", "Плaщане", 16},
        {"SALE_USER_NAME", "Дилър", 16},
    };
    if (WithSums) {
        for (TGridColumn& Column : Result)
            if (Column.Mask == Leva)
                Column.Add(Sum(R"(0.00 "лв")"));
        Result.front().Add(Count(R"("ОБЩО:" 0)"));
    } else {
        Result.insert(Result.begin(), {"IS_MARKED", "Маркирано", 9, CheckBox(), Editable()});
    }
    return Result;
}

TMultipleSalesByCustomerForm::TMultipleSalesByCustomerForm(int CustomerID, QDate Day, const QDateTime& Start,
                                                           const QDateTime& End, QWidget* Owner)
    : TTVNForm("Калкулатор \"Клиент сума\" - Списък на всички продажби от " +
                   FormatDateTime("dd.mm.yyyy hh:nn", Start) + " до " +
                   FormatDateTime("dd.mm.yyyy hh:nn", End),
               Owner)
{
    setObjectName("MultipleLookupDlgSalesByCustomer");
    const int UserID = GetCurrentUserID();
    const auto Sales = OpenQuery(SelectSalesOfPeriod,
                                 {{"CUSTOMER_ID", CustomerID},
                                  {"SALE_DAY", Day},
                                  {"START_DATE", Start},
                                  {"END_DATE", End},
                                  {"USER_ID", UserID},
                                  {"FREE_OF_OTHERS", UserHasRight(UserID, raSalesOfOthers) ? 1 : 0},
                                  {"FUND_OF_OTHERS", UserHasRight(UserID, raPrescriptionsOfOthers) ? 2 : 0}});
    FData = ShowMarkableRows(*dgrData, *Sales, [this] { ShowMarked(); });
    FData->Locate("IS_MARKED", "T");
    FMarked = new TMemTable(Sales->FieldDefs(), dgrMarked);
    FMarked->Open();
    dgrMarked->SetDataSet(FMarked);
    ShowMarked();

    dgrData->addActions({acMarkAll, acUnMarkAll});
    dgrData->OnCell = [](TGridCell& Cell) {
        PaintSaleKind(Cell);
        if (Cell["IS_MARKED"] == "T")
            Cell.Background = MarkedSaleColour;
    };
    dgrMarked->OnCell = PaintSaleKind;
    connect(dgrMarked, &TGrid::DoubleClicked, this, &TMultipleSalesByCustomerForm::FindMarked);

    auto* Splitter = TakeControl("Splitter", new QSplitter(Qt::Vertical));
    Splitter->addWidget(dgrData);
    Splitter->addWidget(Group("ИЗБРАНИ ПРОДАЖБИ", {{dgrMarked}}));
    Splitter->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
    Splitter->setChildrenCollapsible(false);
    Lay({{Splitter}, {acMarkAll, acUnMarkAll, acClose}});
    FormStore.Keep({dgrData, dgrMarked, Splitter});
    setWindowState(Qt::WindowMaximized);
    dgrData->setFocus();
}

void TMultipleSalesByCustomerForm::ShowMarked()
{
    const THeldStill Still(*FMarked);
    FMarked->Clear();
    for (const auto& Sale : MarkedRows(*FData))
        FMarked->AppendRow(Sale.Values());
    FMarked->First();
}

void TMultipleSalesByCustomerForm::FindMarked()
{
    if (!FMarked->IsEmpty() && FData->Locate("ID", FMarked->Field("ID").Value()))
        dgrData->setFocus();
}

// Asks before it closes: the marks are kept nowhere, and a stray Esc must not cost them.
void TMultipleSalesByCustomerForm::acEscapeExecute()
{
    if (!(dgrData->hasFocus() || dgrMarked->hasFocus()) || Confirm("Желаете ли да затворите диалога?"))
        CloseWith(mrCancel);
}

bool TMultipleSalesByCustomerForm::KeyPreview(QKeyEvent& Key)
{
    if (!IsEnter(Key))
        return false;
    if (dgrData->hasFocus())
        SetMark(*FData, true);
    else if (dgrMarked->hasFocus())
        FindMarked();
    else
        return false;
    return true;
}

void TMultipleSalesByCustomerForm::acMarkAllExecute()
{
    SetAllMarks(*FData, true);
    ShowMarked();
}

void TMultipleSalesByCustomerForm::acUnMarkAllExecute()
{
    SetAllMarks(*FData, false);
    ShowMarked();
}
