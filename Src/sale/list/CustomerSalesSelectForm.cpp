#include "Src/sale/list/CustomerSalesSelectForm.h"

#include "Platform/forms/EnterKey.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/core/users/Session.h"
#include "Src/core/users/UserRights.h"
#include "Src/counter/closing/SaleClosing.h"
#include "Src/counter/saving/SaleRecords.h"
#include "Src/sale/list/MarkedSales.h"
#include "Src/sale/list/MergeSales.h"
#include "Src/sale/model/RetailSale.h"
#include "Src/sale/Sale.h"
#include "Src/shared-ui/lists/MarkedRows.h"

#include <QKeyEvent>

namespace {

const QString IsMergeable = R"(S.SALE_DATE BETWEEN :START_DATE AND :END_DATE AND S.SALE_TYPE_ID + 0 = 1
                               AND S.INVOICE_NO + 0 IS NULL
                               AND EXISTS (SELECT 1 FROM SALE_ITEM SI WHERE SI.SALE_ID = S.ID)
                               AND NOT EXISTS (SELECT 1 FROM DRUG_SALE DS WHERE DS.ID = S.ID)
                               AND NOT EXISTS (SELECT 1 FROM VETERAN_SALE VS WHERE VS.ID = S.ID))";

} // namespace

TCustomerSalesSelectForm::TCustomerSalesSelectForm(int CustomerID, const QDateTime& Start,
                                                   const QDateTime& End, QWidget* Owner)
    : TTVNForm("Продажби на клиенти" + Format(" от %s до %s", {FormatDateTime("dd.mm.yyyy hh:nn", Start),
                                                               FormatDateTime("dd.mm.yyyy hh:nn", End)}),
               Owner),
      FStart(Start),
      FEnd(End)
{
    cbCustomer->SetKeyItems(
        FillKeyedListsFromQuery(R"(SELECT C.ID, C.NAME || COALESCE(', ' || I.BULSTAT, '') NAME
                                   FROM (SELECT DISTINCT S.CUSTOMER_ID FROM SALE S WHERE )" +
                                    IsMergeable + R"() B
                                                       JOIN CUSTOMER C ON C.ID = B.CUSTOMER_ID
                                                       LEFT JOIN INVOICE I ON I.ID = C.ID
                                                       ORDER BY C.NAME)",
                                "ID", "NAME", {{"START_DATE", Start}, {"END_DATE", End}}));
    cbCustomer->SetKeyValue(CustomerID);
    connect(cbCustomer, &QComboBox::activated, this, [this] { Guarded([this] { LoadSales(); }); });
    LoadSales();

    TGrid& Grid = *dgrCustomerSales;
    Grid.addActions({acSelectAll, acDeselectAll});
    Grid.OnCell = [](TGridCell& Cell) {
        if (Cell["IS_MARKED"] == "T")
            Cell.Background = MarkedSaleColour;
    };
    Grid.Change("CUSTOMER_TOTAL", FooterBy([this] {
                    Currency Sum;
                    for (const auto& Sale : MarkedSales())
                        Sum += Sale["CUSTOMER_TOTAL"].value<Currency>();
                    return FormatFloat("#,##0.00", Sum);
                }));
    connect(&Grid, &TGrid::DoubleClicked, this, [this](const QString& Field) {
        if (Field != "IS_MARKED")
            ToggleMark();
    });
    acOk->OnUpdate = [this] { acOk->setEnabled(MarkedSales().size() > 1); };
    Lay({{"Клиент :", cbCustomer}, {&Grid}, {acSelectAll, acDeselectAll, acOk, acCancel}});
    resize(46 * fontMetrics().height(), 26 * fontMetrics().height());
    FormStore.Keep({&Grid});
    Grid.setFocus();
}

void TCustomerSalesSelectForm::LoadSales()
{
    const int UserID = GetCurrentUserID();
    const auto Sales =
        OpenQuery(R"(SELECT 'F' IS_MARKED, S.ID SALE_ID, S.DOCUMENT_NO, S.SALE_DATE, S.PAYMENT_TYPE_ID,
                            PT.NAME PAYMENT_TYPE_NAME, T.TOTAL CUSTOMER_TOTAL, S.IS_TICKET_PRINTED
                     FROM SALE S
                     LEFT JOIN SP_SALE_TOTAL(S.ID) T ON TRUE
                     LEFT JOIN N_PAYMENT_TYPE PT ON PT.ID = S.PAYMENT_TYPE_ID
                     WHERE S.CUSTOMER_ID + 0 = :CUSTOMER_ID AND S.USER_ID = COALESCE(:USER_ID, S.USER_ID)
                       AND )" +
                      IsMergeable + " ORDER BY S.DOCUMENT_NO DESC",
                  {{"CUSTOMER_ID", cbCustomer->KeyValue()},
                   {"USER_ID", UserHasRight(UserID, raSalesOfOthers) ? QVariant() : UserID},
                   {"START_DATE", FStart},
                   {"END_DATE", FEnd}});
    const std::unique_ptr<TMemTable> Before(std::exchange(mtblCustomerSales, nullptr));
    mtblCustomerSales =
        ShowMarkableRows(*dgrCustomerSales, *Sales, [this] { dgrCustomerSales->RenewFooter(); });
    dgrCustomerSales->RenewFooter();
}

std::vector<TMemTable::TRecord> TCustomerSalesSelectForm::MarkedSales() const
{
    return mtblCustomerSales ? MarkedRows(*mtblCustomerSales) : std::vector<TMemTable::TRecord>();
}

void TCustomerSalesSelectForm::ToggleMark()
{
    if (!mtblCustomerSales->IsEmpty())
        SetMark(*mtblCustomerSales, !mtblCustomerSales->Field("IS_MARKED").AsBoolean());
}

bool TCustomerSalesSelectForm::KeyPreview(QKeyEvent& Key)
{
    const bool Toggles =
        dgrCustomerSales->hasFocus() && !(Key.modifiers() & Qt::ControlModifier) && IsEnter(Key);
    if (Toggles)
        ToggleMark();
    return Toggles;
}

void TCustomerSalesSelectForm::acSelectAllExecute()
{
    SetAllMarks(*mtblCustomerSales, true);
    dgrCustomerSales->RenewFooter();
}

void TCustomerSalesSelectForm::acDeselectAllExecute()
{
    SetAllMarks(*mtblCustomerSales, false);
    dgrCustomerSales->RenewFooter();
}

void TCustomerSalesSelectForm::acOkExecute()
{
    QList<int> IDs;
    QString Corrected;
    const auto Sales = MarkedSales();
    for (const auto& Sale : Sales) {
        RefuseOtherPayment(Sale["PAYMENT_TYPE_ID"], Sales[0]["PAYMENT_TYPE_ID"]);
        IDs << Sale["SALE_ID"].toInt();
        if (GetFirstCorrectionNo(IDs.last()) > 0)
            Corrected += Format(
                "Номер: %d Дата: %s\r\n",
                {Sale["DOCUMENT_NO"], FormatDateTime("dd.mm.yyyy hh:nn:ss", Sale["SALE_DATE"].toDateTime())});
    }
    if (!Corrected.isEmpty()) {
        ShowInfo(
            "Към следните избрани продажби съществуват кредитни известия и не могат да бъдат обединени: \r\n" +
            Corrected + "\r\nОбединение с включени такива продажби не може да бъде осъществено.");
    } else if (
        Confirm("Сигурни ли сте, че желаете да обедините избраните продажби и да издадете фактура към тях?" +
                TellOfMarked(*mtblCustomerSales, "DOCUMENT_NO"))) {
        FMergedID = MergeSales(IDs);
        CloseWith(mrOk);
    }
}

bool TCustomerSalesSelectForm::Execute()
{
    if (ShowModal() != mrOk)
        return false;
    Guarded([this] {
        TSale Sale;
        Sale.Load(FMergedID);
        IssueInvoice(Sale, [&] { Sale.PrintInvoice(); });
        if (SalesListHooks.FinishWholesale)
            SalesListHooks.FinishWholesale(Sale);
    });
    return true;
}
