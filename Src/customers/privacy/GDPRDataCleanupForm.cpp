#include "Src/customers/privacy/GDPRDataCleanupForm.h"

#include "Library/messages/WaitForm.h"
#include "Platform/forms/HeldTimers.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/core/N18Mode.h"
#include "Src/core/users/Session.h"
#include "Src/customers/privacy/GDPRWizardForm.h"
#include "Src/customers/privacy/PersonalData.h"
#include "Src/customers/record/Customer.h"
#include "Src/shared-ui/lists/MarkedRows.h"

#include <QMenu>
#include <QPushButton>
#include <QToolTip>

TGDPRDataCleanupForm::TGDPRDataCleanupForm(QWidget* Owner)
    : TGridForm("Клиенти без дадено съгласие за пред. на лични данни", Owner)
{
    FRows.Open();
    ChooseCustomers(true);
    connect(cbCustomers, &QComboBox::currentIndexChanged, this, &TGDPRDataCleanupForm::EmptyList);
    connect(dtpSince, &QDateTimeEdit::dateChanged, this, &TGDPRDataCleanupForm::EmptyList);

    dgrCustomers->SetDataSet(&FRows);
    dgrCustomers->OnCell = [](TGridCell& Cell) {
        if (Cell["IS_MARKED"] == "T") {
            Cell.Colour = Qt::white;
            Cell.Background = QColor(244, 91, 91);
            Cell.Font.setBold(true);
        } else if (Cell["GDPR_STATUS_OK"] == "F") {
            Cell.Background = QToolTip::palette().color(QPalette::ToolTipBase);
        }
    };
    connect(dgrCustomers, &TGrid::clicked, this, [this] {
        if (dgrCustomers->CurrentField() == "IS_MARKED")
            OpenRow();
    });
    ServeGrid(dgrCustomers);

    auto* Marking = new QPushButton("&Маркиране");
    Marking->setAutoDefault(false);
    Marking->setMenu(new QMenu(Marking));
    dgrCustomers->setContextMenuPolicy(Qt::ActionsContextMenu);
    for (TAction* Action : {acSelectAll, acDeselectAll, acMarkWithoutNZOK, acMarkWithoutSales,
                            acMarkWithGDPRData, acMarkWithoutPapers, acEditCustomer}) {
        Action->OnUpdate = [this, Action] { Action->setEnabled(!FRows.IsEmpty()); };
        dgrCustomers->addAction(Action);
        Marking->menu()->addAction(Action);
    }
    for (TAction* Action : {acGDPRDataCleanup, acCustomerDataCleanup})
        Action->OnUpdate = [this, Action] { Action->setEnabled(!MarkedIDs().isEmpty()); };
    acGDPRDataCleanup->setToolTip("Изтриване на GDPR-данни (без данните по НЗОК)");
    acCustomerDataCleanup->setToolTip("Изтриване на клиентски данни");
    if (N18Mode)
        acCustomerDataCleanup->setText("Анулиране на кл. данни");
    Lay({{"Клиенти :", cbCustomers, dtpSince, acRefresh, Marking, acWizard},
         {dgrCustomers},
         {acGDPRDataCleanup, acCustomerDataCleanup, acClose}});
    dgrCustomers->setFocus();
    FitToColumns();
}

void TGDPRDataCleanupForm::DoAfterShow()
{
    CallSoon(this, [this] { acWizard->Execute(); });
}

void TGDPRDataCleanupForm::ChooseCustomers(bool WithoutSalesForAYear)
{
    cbCustomers->SetKeyValue(WithoutSalesForAYear ? 2 : 1);
    dtpSince->SetValue(N18Date().addYears(-1).startOfDay());
    EmptyList();
}

void TGDPRDataCleanupForm::EmptyList()
{
    dtpSince->setVisible(cbCustomers->KeyValue() == 2);
    FRows.Clear();
}

std::unique_ptr<TQuery> TGDPRDataCleanupForm::FindCustomers() const
{
    const QString Idle = R"(
        AND NOT EXISTS (SELECT 1 FROM SALE WHERE CUSTOMER_ID = G.CUSTOMER_ID AND SALE_DATE + 0 >= CAST(:SINCE AS DATE))
        AND NOT EXISTS (SELECT 1 FROM INV_COR WHERE CUSTOMER_ID = G.CUSTOMER_ID AND DOCUMENT_DATE + 0 >= CAST(:SINCE AS DATE)))";
    return OpenQuery(QString(R"(
        SELECT 'F' IS_MARKED, G.CUSTOMER_ID, C.NAME CUSTOMER_NAME,
               IIF(G.NZOK_PROPS_COUNT > 0, 'T', 'F') HAS_NZOK_PROPS,
               IIF(G.GDPR_PROPS_COUNT > 0, 'T', 'F') HAS_GDPR_PROPS,
               IIF(G.FREE_SALES_COUNT + G.FREE_INVS_COUNT > 0, 'T', 'F') HAS_FREE_SALES,
               IIF(G.NZOK_SALES_COUNT + G.VETERAN_SALES_COUNT + G.NZOK_INVS_COUNT > 0, 'T', 'F') HAS_NZOK_SALES,
               IIF(G.FREE_PRESCR_COUNT > 0, 'T', 'F') HAS_FREE_PRESCR,
               IIF(G.GDPR_STATUS > 0, 'T', 'F') GDPR_STATUS_OK
        FROM SP_CHECK_GDPR_DATA G
        LEFT JOIN CUSTOMER C ON C.ID = G.CUSTOMER_ID
        WHERE G.GDPR_STATUS < 2 %1
        ORDER BY G.CUSTOMER_ID)")
                         .arg(cbCustomers->KeyValue() == 2 ? Idle : ""),
                     {{"SINCE", dtpSince->date()}});
}

void TGDPRDataCleanupForm::acRefreshExecute()
{
    TDVExecWaitForm Wait("Извличане на данни...");
    Wait.Show();
    const auto Found = FindCustomers();
    const QVariant Current = FRows.IsEmpty() ? QVariant() : FRows["CUSTOMER_ID"].Value();
    const THeldStill Still(FRows);
    FRows.Clear();
    FRows.CopyFrom(*Found);
    if (!FRows.Locate("CUSTOMER_ID", Current))
        FRows.First();
}

QList<int> TGDPRDataCleanupForm::MarkedIDs() const
{
    QList<int> IDs;
    for (const auto& Customer : FRows.Rows())
        if (IsTrue(Customer["IS_MARKED"].toString()))
            IDs += Customer["CUSTOMER_ID"].toInt();
    return IDs;
}

void TGDPRDataCleanupForm::SetMark(bool IsMarked)
{
    FRows.Edit();
    FRows["IS_MARKED"] = IsMarked ? "T" : "F";
    FRows.Post();
}

void TGDPRDataCleanupForm::OpenRow()
{
    if (!FRows.IsEmpty())
        SetMark(!Has("IS_MARKED"));
    dgrCustomers->RenewFooter();
}

void TGDPRDataCleanupForm::MarkWhere(const std::function<bool()>& Fits, bool IsMarked)
{
    FRows.ChangeShown([&] {
        if (Has("IS_MARKED") != IsMarked && Fits())
            SetMark(IsMarked);
    });
    dgrCustomers->RenewFooter();
}

void TGDPRDataCleanupForm::acSelectAllExecute()
{
    MarkWhere([] { return true; });
}

void TGDPRDataCleanupForm::acDeselectAllExecute()
{
    MarkWhere([] { return true; }, false);
}

void TGDPRDataCleanupForm::acMarkWithoutNZOKExecute()
{
    MarkWhere([this] { return !Has("HAS_NZOK_SALES"); });
}

void TGDPRDataCleanupForm::acMarkWithoutSalesExecute()
{
    MarkWhere([this] { return !Has("HAS_NZOK_SALES") && !Has("HAS_FREE_SALES"); });
}

void TGDPRDataCleanupForm::acMarkWithGDPRDataExecute()
{
    MarkWhere([this] { return Has("HAS_GDPR_PROPS"); });
}

void TGDPRDataCleanupForm::acMarkWithoutPapersExecute()
{
    MarkWhere([this] {
        return !Has("HAS_NZOK_SALES") && !Has("HAS_FREE_PRESCR") &&
               !QueryHasRows(R"(SELECT ID FROM SALE WHERE CUSTOMER_ID = :ID AND INVOICE_NO + 0 IS NOT NULL
                                UNION ALL
                                SELECT D.ID FROM INV_COR D JOIN INV_COR_INVOICE I ON I.ID = D.ID
                                WHERE D.CUSTOMER_ID = :ID AND I.INNER_INVOICE_NO + 0 IS NOT NULL)",
                             {{"ID", FRows["CUSTOMER_ID"].Value()}});
    });
}

void TGDPRDataCleanupForm::acWizardExecute()
{
    if (isVisible())
        TGDPRWizardForm(*this).ShowModal();
}

void TGDPRDataCleanupForm::acEditCustomerExecute()
{
    TCustomer Customer;
    if (!Customer.Load(FRows["CUSTOMER_ID"].AsInteger()))
        throw ECustomerDeleted();
    if (!Customer.EditWithDialog(this))
        return;
    LogGDPREvent(GetCurrentUserID(), Customer.ID(), gaChanged);
    acRefreshExecute();
}

// The marked customers who can be cleaned. Others go on selling meanwhile, so a customer is left out when his
// data have changed since he was marked, and also when Keeps holds for him.
QList<int> TGDPRDataCleanupForm::StillMarked(bool (*Keeps)(int CustomerID), QStringList& LeftOut) const
{
    TMemTable Now(FRows.FieldDefs());
    Now.Open();
    Now.CopyFrom(*FindCustomers());
    QHash<int, QVariantList> Present;
    for (const auto& Customer : Now.Rows())
        Present.insert(Customer["CUSTOMER_ID"].toInt(), Customer.Values().mid(1)); // without the mark
    QList<int> IDs;
    for (const auto& Customer : FRows.Rows()) {
        const int ID = Customer["CUSTOMER_ID"].toInt();
        if (!IsTrue(Customer["IS_MARKED"].toString()))
            continue;
        if (Present.value(ID) == Customer.Values().mid(1) && !(Keeps && Keeps(ID)))
            IDs += ID;
        else
            LeftOut += Customer["CUSTOMER_NAME"].toString();
    }
    return IDs;
}

void TGDPRDataCleanupForm::Clean(bool (*Keeps)(int CustomerID), void (*Work)(int CustomerID))
{
    QStringList LeftOut;
    QList<int> IDs;
    {
        TDVExecWaitForm Wait("Изчистване на данни...");
        Wait.Show();
        ChangeDatabase({lkSales, lkIssueDocuments}, [&] {
            IDs = StillMarked(Keeps, LeftOut);
            for (qsizetype At = 0; At < IDs.size(); ++At) {
                Wait.SetProgress(At, IDs.size());
                Work(IDs[At]);
            }
        });
    }
    if (!LeftOut.isEmpty())
        ShowWarning(
            "Не са изтрити, защото междувременно данните им са променени, имат неплатени документи или рецепти, които "
            "още не са отчетени и приети от НЗОК:\r\n" +
            LeftOut.join("\r\n"));
    if (!IDs.isEmpty())
        ShowInfo(
            "Данните са изтрити!\r\n\r\nСтарите архиви и освободеното място в базата данни още ги "
            "съдържат. Направете нов архив, възстановете базата данни от него и унищожете старите архиви.");
    acRefreshExecute();
}

void TGDPRDataCleanupForm::acGDPRDataCleanupExecute()
{
    if (!ConfirmWithCare(
            QString("Сигурни ли сте, че желаете данните за \n%1\nза избраните клиенти да бъдат изтрити?")
                .arg(TCustomer::GetPersonalDataFieldsText(",\n")) +
            TellOfMarked(FRows, "CUSTOMER_NAME")))
        return;
    Clean({}, CleanupGDPRData);
}

void TGDPRDataCleanupForm::acCustomerDataCleanupExecute()
{
    if (!ConfirmWithCare(
            "ВНИМАНИЕ: \nВсички данни за избраните клиенти ще бъдат изтрити, като документите им ще бъдат \n"
            "пренасочени към клиент GDPR ИЗТРИТИ ДАННИ .\nСигурни ли сте, че желаете да продължите?" +
            TellOfMarked(FRows, "CUSTOMER_NAME")))
        return;
    Clean([](int ID) { return HasOpenPayments(ID) || HasUnreportedPrescriptions(ID); }, EraseCustomer);
}
