#include "Src/counter/people/KnownFirm.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/customers/record/Customer.h"
#include "Src/shared-ui/choosing/SelectFromList.h"

namespace {

struct TFirm {
    int ID;
    QString Name, Address;
};

QString NumberOf(const TCustomer& Customer)
{
    const QString Bulstat = Customer.Bulstat().trimmed();
    return Bulstat.isEmpty() ? Customer.VatID().trimmed() : Bulstat;
}

QList<TFirm> FirmsWithNumberOf(const TCustomer& Customer)
{
    const bool HasBulstat = !Customer.Bulstat().trimmed().isEmpty();
    const auto Rows = OpenQuery(QString(R"(SELECT ID, COMPANY_NAME, COMPANY_ADDRESS
                                           FROM INVOICE
                                           WHERE TRIM(%1) = :NUMBER AND ID <> :WALK_IN
                                           ORDER BY ID)")
                                    .arg(HasBulstat ? "BULSTAT" : "VAT_ID"),
                                {{"NUMBER", NumberOf(Customer)}, {"WALK_IN", DefaultCustomerID}});
    QList<TFirm> Firms;
    for (TDataSet& Row = *Rows; !Row.IsEof(); Row.Next())
        Firms += {Row["ID"].AsInteger(), Row["COMPANY_NAME"].AsString(), Row["COMPANY_ADDRESS"].AsString()};
    return Firms;
}

// Whether a typed text agrees with the stored one. An empty one agrees with everything.
bool Agrees(const QString& Typed, const QString& Stored)
{
    const QString Text = Typed.simplified();
    return Text.isEmpty() || Text.compare(Stored.simplified(), Qt::CaseInsensitive) == 0;
}

// Whether the number is a row of nines or zeros. Private
// persons have no ЕИК, and many of them get such a row for one.
bool HasNobodysNumber(const TCustomer& Customer)
{
    const QString Number = NumberOf(Customer);
    return Number.count(Number.left(1)) >= Number.size();
}

// Loads a stored customer. What was typed besides the
// firm, such as who takes the goods this time, isn't lost.
bool TakeCard(TCustomer& Customer, int ID)
{
    using TSetter = void (TCustomer::*)(const QString&);
    std::pair<TSetter, QString> Details[] = {{&TCustomer::SetMOL, Customer.MOL()},
                                             {&TCustomer::SetVatID, Customer.VatID()},
                                             {&TCustomer::SetRecipientName, Customer.RecipientName()},
                                             {&TCustomer::SetRecipientEGN, Customer.RecipientEGN()}};
    if (!Customer.Load(ID))
        return false;
    for (const auto& [Set, Typed] : Details)
        if (!Typed.trimmed().isEmpty())
            (Customer.*Set)(Typed);
    return true;
}

} // namespace

bool TakeKnownFirm(TCustomer& Customer)
{
    if (Customer.ID() != DefaultCustomerID || !Customer.IsModified() || !Customer.HasInvoiceData())
        return true;
    if (HasNobodysNumber(Customer) && Customer.CompanyName().trimmed().isEmpty())
        return true; // the name is asked for next
    const QList<TFirm> Firms = FirmsWithNumberOf(Customer);
    QList<TFirm> Same;
    for (const TFirm& Firm : Firms)
        if (Agrees(Customer.CompanyName(), Firm.Name) && Agrees(Customer.CompanyAddress(), Firm.Address))
            Same += Firm;
    if (Same.size() == 1)
        return TakeCard(Customer, Same[0].ID);
    if (Firms.isEmpty() || HasNobodysNumber(Customer))
        return true;

    QStringList Choices;
    for (const TFirm& Firm : Firms)
        Choices += Firm.Name + ", " + Firm.Address;
    if (Firms.size() == 1) {
        const int Answer =
            ConfirmYesNoCancel("Фирма с този ЕИК вече е записана с друго име или адрес:\r\n" + Choices[0] +
                               "\r\n\r\nДа се издаде ли фактурата на нея? С \"Не\" се записва нов клиент.");
        return Answer == mrNo || (Answer == mrYes && TakeCard(Customer, Firms[0].ID));
    }
    Choices += "Нов клиент: " + Customer.CompanyName() + ", " + Customer.CompanyAddress();
    const int Chosen = SelectFromList("Фирми с този ЕИК", Choices);
    return Chosen == Firms.size() || (Chosen >= 0 && TakeCard(Customer, Firms[Chosen].ID));
}
