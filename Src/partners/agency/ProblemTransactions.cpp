#include "Platform/db/Statement.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/partners/agency/AgencyReport.h"
#include "Src/partners/agency/DataChecks.h"
#include "Src/partners/agency/PartnerEditing.h"
#include "Src/shared-ui/lists/GUIGenerator.h"
#include "Src/shared-ui/messages/ProgressMessage.h"
#include "Src/WS/gateway/DrugAgencyCalls.h"

namespace {

// Transactions that were refused in the period, and all that
// wait for an answer or for the user, whatever their date.
const QString ProblemRows = R"(
    (SELECT *
     FROM SP_SPR_SESPA_PERIOD_REPORT(NULL, NULL, :DEL_TYPE_ID, :TRADE_OBJECT_TYPE)
     WHERE STATUS < 0
        OR STATUS > 0 AND P_REPORT_DATE >= CAST(:FROM_DATE AS DATE) AND P_REPORT_DATE < CAST(:TO_DATE AS DATE) + 1) R)";

const QString DescribedProblems = R"(
    SELECT R.TOLD_ID, R.ARTICLE_ID, R.P_REPORT_DATE, R.SUPPLIER_ID, R.CUSTOMER_ID, R.STATUS, R.SESPA_TRANSACTION_ID,
           R.ERROR_STATUS, R.DOC_TYPE_INFO_ID, ABS(CAST(R.TOLD AS DOUBLE PRECISION)) / R.ATOMIC_FACTOR PACKS,
           CASE R.DOC_TYPE_INFO_ID
               WHEN 1 THEN R.DOC_TYPE_NAME || ' ' || COALESCE((SELECT T.NAME FROM DELIVERY D
                                                               JOIN N_DELIVERY_TYPE T ON T.ID = D.DEL_TYPE_ID
                                                               WHERE D.ID = R.DOC_ID), '')
               ELSE R.DOC_TYPE_NAME END DOC_TYPE_NAME,
           CASE WHEN R.DOC_TYPE_INFO_ID = 1 THEN (SELECT DOCUMENT_NO FROM DELIVERY WHERE ID = R.DOC_ID)
                WHEN R.DOC_TYPE_INFO_ID IN (2, 3) THEN (SELECT DOCUMENT_NO FROM INV_COR WHERE ID = R.DOC_ID)
                WHEN R.DOC_TYPE_INFO_ID = 4 THEN (SELECT DOCUMENT_NO FROM SALE WHERE ID = R.DOC_ID)
                WHEN R.DOC_TYPE_INFO_ID = 5 THEN (SELECT PRESCRIPTION_NO FROM PRESCRIPTION WHERE ID = R.DOC_ID)
                WHEN R.DOC_TYPE_INFO_ID = 6 THEN (SELECT DOCUMENT_NO FROM SALE_COR WHERE ID = R.DOC_ID)
                ELSE 0 END DOCUMENT_NO,
           A.CYR_NAME ARTICLE_NAME, Z.NZOK_CODE ARTICLE_NZOK_CODE, COALESCE(C.NAME, S.NAME) CUSTOMER_OR_SUPPLIER_NAME,
           R.P_TRANSACTION_TYPE, R.P_RECIPIENT_CODE, R.P_POSTCODE, R.P_RCPT_POSTCODE
    FROM %1
    LEFT JOIN ARTICLE A ON A.ID = R.ARTICLE_ID
    LEFT JOIN ARTICLE_NZOK Z ON Z.ID = A.ID
    LEFT JOIN SUPPLIER S ON S.ID = R.SUPPLIER_ID
    LEFT JOIN CUSTOMER C ON C.ID = NULLIF(R.CUSTOMER_ID, 0)
    ORDER BY R.P_REPORT_DATE)";

// The agency's texts for its codes; without them the codes are shown.
QList<TIALErrorStatus> AskErrorStatuses()
{
    try {
        return GetIALErrorStatuses();
    } catch (const EGateway&) {
        return {};
    }
}

QString TranslateSespaErrorStatuses(const QString& Codes, const QList<TIALErrorStatus>& Known)
{
    if (Known.isEmpty())
        return Codes;
    QStringList Texts;
    for (const QString& Code : (Codes.endsWith(';') ? Codes.chopped(1) : Codes).split(';')) {
        const auto Found = std::ranges::find_if(
            Known, [&](const auto& Each) { return Each.Status.compare(Code, Qt::CaseInsensitive) == 0; });
        Texts << (Found == Known.end() ? "Код: " + Code : Found->Description);
    }
    return Texts.join(", ");
}

// Whether the agency was asked to take something back, and only the user can tell what became of that.
bool IsStorno(const QVariant& Status, const QVariant& TransactionID)
{
    return Status.toInt() < 0 && !TransactionID.toString().isEmpty();
}

class TProblemsForm : public TGUIGenerator {
public:
    explicit TProblemsForm(const TSespaPeriod& Period);
    void Fill();

private:
    void SettleOrEdit();

    const TSespaPeriod FPeriod;
    QList<TIALErrorStatus> FStatuses;
};

TFieldDefs ProblemFields()
{
    using enum TFieldType;
    return {{"TOLD_ID", Integer},
            {"ARTICLE_ID", Integer},
            {"P_REPORT_DATE", DateTime},
            {"SUPPLIER_ID", Integer},
            {"CUSTOMER_ID", Integer},
            {"STATUS", Integer},
            {"SESPA_TRANSACTION_ID", String, 20},
            {"ERROR_STATUS", String, 1000},
            {"DOC_TYPE_INFO_ID", Integer},
            {"PACKS", Float},
            {"DOC_TYPE_NAME", String, 100},
            {"DOCUMENT_NO", Integer},
            {"ARTICLE_NAME", String, 100},
            {"ARTICLE_NZOK_CODE", String, 10},
            {"CUSTOMER_OR_SUPPLIER_NAME", String, 100},
            {"P_TRANSACTION_TYPE", Integer},
            {"P_RECIPIENT_CODE", String, 100},
            {"P_POSTCODE", String, 10},
            {"P_RCPT_POSTCODE", String, 10}};
}

TProblemsForm::TProblemsForm(const TSespaPeriod& Period)
    : TGUIGenerator("Грешки при подаването на данни към СЕСПА", "SespaErrorStatusesFrm", ProblemFields(),
                    {{"DOC_TYPE_NAME", "Документ|Тип", 20},
                     {"P_REPORT_DATE", "Документ|Дата", 16, "dd.mm.yyyy hh:nn"},
                     {"DOCUMENT_NO", "Документ|Номер", 9},
                     {"ERROR_STATUS", "Статус", 50},
                     {"ARTICLE_ID", "Стока|Код", 8},
                     {"ARTICLE_NAME", "Стока|Наименование", 30},
                     {"ARTICLE_NZOK_CODE", "Стока|НЗОК Код", 9},
                     {"CUSTOMER_OR_SUPPLIER_NAME", "Клиент /Доставчик (получател СЕСПА)", 30},
                     {"P_TRANSACTION_TYPE", "СЕСПА|Тип транзакция", 11},
                     {"P_RECIPIENT_CODE", "СЕСПА|Код на получател", 14},
                     {"P_POSTCODE", "СЕСПА|ПК на издател", 9},
                     {"P_RCPT_POSTCODE", "СЕСПА|ПК на получател", 9}}),
      FPeriod(Period)
{
    AddAction("acSettle", "&Коригирай", "F6", [this] {
        SettleOrEdit();
    })->setToolTip("Данните на клиента или доставчика; сторниране без отговор (Enter)");
    OnRefresh = [this] { Fill(); };
    Fill();
    Grid().SetCurrentField("P_REPORT_DATE");
}

void TProblemsForm::Fill()
{
    const TProgressMessage Progress("Проверка на проблемни транзакции ...");
    if (FStatuses.isEmpty())
        FStatuses = AskErrorStatuses();
    const auto Problems = OpenQuery(DescribedProblems.arg(ProblemRows), SespaParams(FPeriod));
    for (int Row = 0, Count = Problems->RowCount(); Row < Count; ++Row) {
        Rows.AppendRow(*Problems, Row);
        const QVariant Status = Problems->Value(Row, "STATUS");
        const QString Reason = Problems->Value(Row, "ERROR_STATUS").toString();
        Rows.Edit();
        Rows["ERROR_STATUS"] = !IsStorno(Status, Problems->Value(Row, "SESPA_TRANSACTION_ID"))
                                   ? TranslateSespaErrorStatuses(Reason, FStatuses)
                               : Status.toInt() == -1 ? "Неизвестно дали е сторнирана. Натиснете Enter."
                               : Reason.isEmpty() ? "Ще бъде сторнирана при следващия отчет."
                                                  : "Отказано сторниране: " + Reason;
        Rows.Post();
    }
    if (!Rows.IsEmpty())
        Rows.First();
}

void TProblemsForm::SettleOrEdit()
{
    if (IsStorno(Rows["STATUS"].Value(), Rows["SESPA_TRANSACTION_ID"].Value())) {
        const int Answer = ConfirmYesNoCancelWithCare(Format(
            "Проверете в СЕСПА транзакция %s.\r\n\r\nСторнирано ли е от нея количество %s опаковки?\r\n"
            "При „Да“ се отчита като сторнирано, при „Не“ следващият отчет го сторнира отново.",
            {Rows["SESPA_TRANSACTION_ID"].AsString(), QString::number(Rows["PACKS"].AsFloat())}));
        if (Answer != mrYes && Answer != mrNo)
            return;
        SettleSespaStorno(Rows["TOLD_ID"].AsInteger(), Answer == mrYes);
        return Refresh();
    }
    constexpr int WalkInCustomer = 1;
    const int Kind = Rows["DOC_TYPE_INFO_ID"].AsInteger(), Customer = Rows["CUSTOMER_ID"].AsInteger();
    const bool IsOfSupplier = Kind == 1 || Kind == 2;
    if (IsOfSupplier ? EditSespaSupplier(Rows["SUPPLIER_ID"].AsInteger())
                     : Customer > WalkInCustomer && EditSespaCustomer(Customer))
        Refresh();
}

} // namespace

int CountSespaErrorTransactions(const TSespaPeriod& Period)
{
    return GetQueryValue("SELECT COUNT(*) FROM " + ProblemRows, SespaParams(Period)).toInt();
}

int ShowSespaErrorTransactions(const TSespaPeriod& Period)
{
    TProblemsForm Problems(Period);
    if (!Problems.Rows.IsEmpty())
        Problems.ShowModal();
    return int(Problems.Rows.Rows().size());
}
