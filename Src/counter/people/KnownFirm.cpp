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

QList<TFirm> FirmsWithNumberOf(const TCustomer& Customer)
{
    const bool HasBulstat = !Customer.Bulstat().trimmed().isEmpty();
    const auto Rows = OpenQuery(QString(R"(SELECT ID, COMPANY_NAME, COMPANY_ADDRESS
                                           FROM INVOICE
                                           WHERE TRIM(%1) = :NUMBER AND ID <> :WALK_IN
                                           ORDER BY ID)")
                                    .arg(HasBulstat ? "BULSTAT" : "VAT_ID"),
                                {{"NUMBER", (HasBulstat ? Customer.Bulstat() : Customer.VatID()).trimmed()},
                                 {"WALK_IN", DefaultCustomerID}});
    QList<TFirm> Firms;
    for (TDataSet& Row = *Rows; !Row.IsEof(); Row.Next())
        Firms += {Row["ID"].AsInteger(), Row["COMPANY_NAME"].AsString(), Row["COMPANY_ADDRESS"].AsString()};
    return Firms;
}

// Nothing typed agrees with everything.
bool Agrees(const QString& Typed, const QString& Stored)
{
    const QString Text = Typed.simplified();
    return Text.isEmpty() || Text.compare(Stored.simplified(), Qt::CaseInsensitive) == 0;
}

} // namespace

bool TakeKnownFirm(TCustomer& Customer)
{
    if (Customer.ID() != DefaultCustomerID || !Customer.IsModified() || !Customer.HasInvoiceData())
        return true;
    const QList<TFirm> Firms = FirmsWithNumberOf(Customer);
    QList<TFirm> Same;
    for (const TFirm& Firm : Firms)
        if (Agrees(Customer.CompanyName(), Firm.Name) && Agrees(Customer.CompanyAddress(), Firm.Address))
            Same += Firm;
    if (Firms.isEmpty())
        return true;
    if (Same.size() == 1)
        return Customer.Load(Same[0].ID);

    QStringList Choices;
    for (const TFirm& Firm : Firms)
        Choices += Firm.Name + ", " + Firm.Address;
    if (Firms.size() == 1) {
        const int Answer =
            ConfirmYesNoCancel("Фирма с този ЕИК вече е записана с друго име или адрес:\r\n" + Choices[0] +
                               "\r\n\r\nДа се издаде ли фактурата на нея? С \"Не\" се записва нов клиент.");
        return Answer == mrNo || (Answer == mrYes && Customer.Load(Firms[0].ID));
    }
    Choices += "Нов клиент: " + Customer.CompanyName() + ", " + Customer.CompanyAddress();
    const int Chosen = SelectFromList("Фирми с този ЕИК", Choices);
    return Chosen == Firms.size() || (Chosen >= 0 && Customer.Load(Firms[Chosen].ID));
}
