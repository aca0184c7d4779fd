#include "Src/customers/windows/CustomersPatientsInvoicesNomForm.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/N18Mode.h"
#include "Src/core/users/Session.h"
#include "Src/core/windows/MainWindow.h"
#include "Src/customers/Customers.h"
#include "Src/customers/discounts/CustomerGroupsNomForm.h"
#include "Src/customers/privacy/GDPRDataCleanupForm.h"
#include "Src/customers/privacy/PersonalData.h"
#include "Src/customers/record/Customer.h"
#include "Src/reports/NomenclatureReport.h"
#include "Src/reports/Reports.h"

namespace {

constexpr int AllCustomerGroups = -1;

} // namespace

TForm* NewCustomersForm()
{
    return new TCustomersPatientsInvoicesNomForm;
}

TCustomersPatientsInvoicesNomForm::TCustomersPatientsInvoicesNomForm(QWidget* Owner)
    : TListForm("Клиенти, пациенти, фактури", Owner)
{
    if (N18Mode)
        acDelete->setText("&Деактивирай");
    cbGroup->setSizeAdjustPolicy(QComboBox::AdjustToContents);
    OfferGroups();
    AboveList = {Panel({{"Група:", cbGroup, acGroups, acGDPRWizard}})};
    ListParams = {{"GROUP_ID", AllCustomerGroups}};
    List(
        dgrCustomers,
        R"(SELECT C.ID, C.NAME, C.ADDRESS, C.BARCODE, C.DISCOUNT, P.EGN, P.TEL, P.DISCOUNT_NZOK, P.BOOKLET_NO,
                  I.COMPANY_NAME, I.BULSTAT, A.GDPR_AGREEMENT, A.IS_VETERAN, G.NAME GROUP_NAME
           FROM CUSTOMER C
           LEFT JOIN PATIENT P ON P.ID = C.ID
           LEFT JOIN INVOICE I ON I.ID = C.ID
           LEFT JOIN CUSTOMER_ADD A ON A.ID = C.ID
           LEFT JOIN CUSTOMER_GROUP G ON G.ID = A.CUSTOMER_GROUP_ID
           WHERE C.ID + 0 > 1 AND CAST(:GROUP_ID AS INTEGER) IN (-1, COALESCE(A.CUSTOMER_GROUP_ID, 0)))",
        "C.NAME");
    connect(cbGroup, &QComboBox::currentIndexChanged, this,
            [this] { Guarded([this] { ShowChosenGroup(); }); });
}

void TCustomersPatientsInvoicesNomForm::OfferGroups()
{
    const QSignalBlocker Quiet(cbGroup);
    const QVariant Chosen = cbGroup->currentData();
    cbGroup->clear();
    cbGroup->AddKeyItem("Всички", AllCustomerGroups);
    for (const TKeyItem& Group :
         FillKeyedListsFromQuery("SELECT ID, NAME FROM CUSTOMER_GROUP ORDER BY NAME", "ID", "NAME"))
        cbGroup->AddKeyItem(Group.Text, Group.Key);
    cbGroup->setCurrentIndex(qMax(0, cbGroup->findData(Chosen)));
}

void TCustomersPatientsInvoicesNomForm::ShowChosenGroup()
{
    Records().SetParam("GROUP_ID", cbGroup->KeyValue());
    Records().Refresh();
}

int TCustomersPatientsInvoicesNomForm::EditRecord(int ID)
{
    TCustomer Customer;
    if (ID > 0 && !Customer.Load(ID)) {
        Records().Refresh();
        throw ECustomerDeleted();
    }
    if (!(ID > 0 ? Customer.EditWithDialog(this) : Customer.AddWithDialog(this)))
        return 0;
    LogGDPREvent(GetCurrentUserID(), Customer.ID(), Customer.ID() == ID ? gaChanged : gaCreated);
    return Customer.ID();
}

void TCustomersPatientsInvoicesNomForm::DeleteRecord(int ID)
{
    if (TCustomer Customer; Customer.Load(ID))
        ChangeDatabase({lkSales, lkIssueDocuments}, [&] {
            Customer.Delete();
            LogGDPREvent(GetCurrentUserID(), ID, gaDeleted);
        });
}

QString TCustomersPatientsInvoicesNomForm::DeleteQuestion() const
{
    return N18Mode ? "Сигурни ли сте, че желаете да деактивирате този клиент?"
                   : "Сигурни ли сте, че желаете да изтриете този клиент?";
}

void TCustomersPatientsInvoicesNomForm::PrintRows()
{
    PreviewList("Клиенти", TNomenclatureReportContext::Customers, ServedGrid());
}

void TCustomersPatientsInvoicesNomForm::acGroupsExecute()
{
    const QString Name = "CustomerGroupsNomForm";
    if (MainWindow->ShowMDIChildByName(Name))
        return;
    auto* Groups = new TCustomerGroupsNomForm;
    Groups->setObjectName(Name);
    connect(Groups, &TCustomerGroupsNomForm::GroupsChanged, this, [this] {
        Guarded([this] {
            OfferGroups();
            ShowChosenGroup();
        });
    });
    MainWindow->ShowMDIChild(Groups);
}

void TCustomersPatientsInvoicesNomForm::acGDPRWizardExecute()
{
    TGDPRDataCleanupForm(this).ShowModal();
    Records().Refresh();
}
