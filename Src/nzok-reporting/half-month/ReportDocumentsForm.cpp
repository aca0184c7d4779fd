#include "Src/nzok-reporting/half-month/ReportDocumentsForm.h"

#include "Platform/forms/Background.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/documents/DocumentQueries.h"
#include "Src/core/Messages.h"
#include "Src/core/ProgramClock.h"
#include "Src/core/users/Rights.h"
#include "Src/documents/FundReports.h"
#include "Src/fiscal/users/AdminPassword.h"
#include "Src/nzok-reporting/documents/ReportAtFund.h"
#include "Src/nzok-reporting/FundReporting.h"
#include "Src/nzok-reporting/notices/Notices.h"
#include "Src/shared-ui/forms/ActionStates.h"
#include "Src/shared-ui/messages/CustomMessages.h"
#include "Src/shared-ui/messages/NZOKUpdateProcessForm.h"
#include "Src/WS/gateway/ServiceCheck.h"

#include <QApplication>
#include <QLabel>
#include <QMouseEvent>
#include <QPushButton>
#include <QTimer>

namespace {

const char NoticesOfPeriod[] = R"(
    SELECT N.*, T.DESCRIPTION MN_FILE_TYPE_NAME,
           DECODE(N.NOM_BUDGET_PAR_ROW_CODE, :OF_INSURED, 'BG', :OF_FOREIGNERS, 'EU', '??') COUNTRY_TYPE,
           IIF(N.MONTHNOTIF_FILE_STORE_ID IS NULL, '0', '1') MN_FILE_EXISTS,
           IIF(N.E_INV_FILE_STORE_ID IS NULL, '0', '1') E_INV_FILE_EXISTS,
           LPAD(N.E_INV_NUMBER, 10, '0') E_INV_NUMBER_TEXT,
           CASE WHEN N.E_INV_FILE_STORE_ID IS NULL THEN 'Не е създаден'
                WHEN N.MONTHNOTIF_PIS_FILE_ID IS NULL THEN IIF(N.SENDING_SINCE IS NULL, 'За подаване', 'Без отговор')
                WHEN N.E_INV_PIS_RESULTS_STATUS_CODE IS NULL THEN 'Подаден'
                WHEN N.E_INV_PIS_RESULTS_STATUS_CODE = '7' THEN 'Фатални грешки'
                WHEN N.E_INV_PIS_RESULTS_STATUS_CODE = '63_6' THEN 'Подписан'
                WHEN N.E_INV_PIS_RESULTS_STATUS_CODE STARTING WITH '63' THEN 'Очаква подпис'
                ELSE 'Обработен' END E_INV_FILE_STATUS
    FROM NHIF_REPORT_MN_DATA N
    LEFT JOIN N_MONTHNOTIF_FILE_TYPE T ON T.ID = N.MONTHNOTIF_FILE_TYPE_ID
    WHERE N.DATE_FROM >= :SINCE AND N.DATE_TO < :UNTIL
    ORDER BY N.ID)";

} // namespace

TNZOKReportDocumentsForm::TNZOKReportDocumentsForm(QWidget* Owner)
    : TGridForm("Отчетни документи към НЗОК", Owner),
      FNotices(CreateQuery(NoticesOfPeriod,
                           {{"OF_INSURED", BudgetRowOfInsured}, {"OF_FOREIGNERS", BudgetRowOfForeigners}})),
      FLog(std::make_unique<TNZOKUpdateProcessForm>("Грешки при експортирането на данни...", this))
{
    setObjectName("NZOKReportDocumentsForm");
    FNotices->KeyFields = "ID";
    FLog->SetDarkLook();
    for (QDateTimeEdit* Edit : {dtpPeriodFrom, dtpPeriodTo}) {
        Edit->setDisplayFormat("dd.MM.yyyy");
        Edit->setEnabled(false);
        connect(Edit, &QDateTimeEdit::dateChanged, this, [this, Edit] {
            if (Edit->isEnabled())
                ReloadPeriodData();
        });
    }
    for (QLabel* State : {lblReportState, lblGatewayState})
        State->setWordWrap(true);
    lblReportState->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Preferred);
    lblGatewayState->hide();
    MNGrid->SetDataSet(FNotices.get());
    MNGrid->OnCell = [this](TGridCell& Cell) { PaintNotice(Cell); };
    ServeGrid(MNGrid);
    SetUpActions();
    LayOut();
    SetPeriod(N18Date());
    setWindowState(Qt::WindowMaximized);
}

TNZOKReportDocumentsForm::~TNZOKReportDocumentsForm() = default;

void TNZOKReportDocumentsForm::LayOut()
{
    Lay({
        {Group("Отчетен период",
               {{Toolbar({acPrevPeriod}), dtpPeriodFrom, dtpPeriodTo, Toolbar({acNextPeriod})}})},
        {lblGatewayState},
        {Group("Отчет към НЗОК (XML)", {{acLocalXMLGenerationLog, acGenerateXML, acSendXML, acCheckXML,
                                         acSaveXMLFile, acUpdateXMLReportFile},
                                        {lblReportState}})},
        {Group("Месечни известия",
               {{acRefreshMNData, acGenerateEInvoice, acSendEInvoice, acCheckEInvoice, acSaveEDocumentFile,
                 acLoadMNFile, acUpdateEInvoiceFile, acEDocumentsSettings},
                {MNGrid}})},
        {Group("Спецификации", {{acSpecBG, acSpecEU, acCorSpecBG, acCorSpecEU}, {}})}, // on the left
        {acClose},
    });
}

void TNZOKReportDocumentsForm::SetUpActions()
{
    const auto Has = [this] { return FHasGateway; };
    EnableWhen({acGenerateXML, acLocalXMLGenerationLog}, [] { return true; });
    EnableWhen({acSendXML}, [=, this] { return Has() && FReport.ID > 0 && !FReport.IsSent(); });
    EnableWhen({acCheckXML}, [=, this] { return Has() && FReport.IsSent(); });
    EnableWhen({acSaveXMLFile, acUpdateXMLReportFile}, [this] { return FReport.ID > 0; });
    EnableWhen({acRefreshMNData}, Has);
    EnableWhen({acSendEInvoice},
               [=, this] { return Has() && IsTrueOfNotice("E_INV_FILE_EXISTS") && !IsInvoiceSent(); });
    EnableWhen({acCheckEInvoice}, [=, this] { return Has() && IsInvoiceSent(); });
    EnableWhen({acSaveEDocumentFile, acUpdateEInvoiceFile},
               [this] { return IsTrueOfNotice("E_INV_FILE_EXISTS"); });
    EnableWhen({acLoadMNFile}, [this] { return FIsAdvanced; });
    EnableWhen({acSpecBG, acSpecEU, acCorSpecBG, acCorSpecEU},
               [] { return bool(FundReportingHooks.RunSpecification); });
    acGenerateEInvoice->OnUpdate = [this] {
        acGenerateEInvoice->setEnabled(IsTrueOfNotice("MN_FILE_EXISTS"));
        acGenerateEInvoice->setText(IsTrueOfNotice("E_INV_FILE_EXISTS") ? "ПРЕИЗДАВАНЕ" : "ИЗДАВАНЕ");
    };
    acEDocumentsSettings->Right = raGeneralSettings;
    for (TAction* Action : {acSpecBG, acCorSpecBG})
        Action->Right = raFundReport;
    for (TAction* Action : {acSpecEU, acCorSpecEU})
        Action->Right = raFundReportOfForeigners;
    for (TAction* Action : {acUpdateXMLReportFile, acLoadMNFile, acUpdateEInvoiceFile})
        Action->setVisible(false);
    acPrevPeriod->setToolTip("Предишен период");
    acNextPeriod->setToolTip("Следващ период");
    acCheckXML->setToolTip("Провери изпратен XML-отчет");
    acUpdateXMLReportFile->setToolTip("Актуализирай данните за XML-файла в базата данни");
    acSpecEU->setToolTip("Спецификация (чужденци)");
    acCorSpecBG->setToolTip("Коригираща спецификация");
    acCorSpecEU->setToolTip("Коригираща спецификация (чужденци)");
    acUpdateEInvoiceFile->setToolTip("Актуализирай данните за файла на е-документа в базата данни");
}

void TNZOKReportDocumentsForm::acCloseExecute()
{
    if (FLog->isVisible())
        FLog->hide();
    else
        CloseWith(mrCancel);
}

void TNZOKReportDocumentsForm::SetPeriod(QDate Day)
{
    QDate First, Last;
    GetHalfMonthPeriod(Day, First, Last);
    for (const auto& [Edit, Value] : {std::pair(dtpPeriodFrom, First), {dtpPeriodTo, Last}}) {
        const QSignalBlocker Silent(Edit);
        Edit->setDate(Value);
    }
    FIsChecked = false;
    FLog->hide();
    ReloadPeriodData();
    GoToDue();
}

// Whether prescriptions were sold after the report was made. Then the report counts as missing once the
// half-month is over.
static bool LacksLastPrescriptions(const QDateTime& MadeAt, QDate LastDay)
{
    return N18Date() > LastDay && MadeAt.date() <= LastDay &&
           QueryHasRows(R"(SELECT FIRST 1 ID
                           FROM SALE
                           WHERE SALE_DATE > :MADE_AT AND SALE_DATE < :UNTIL AND SALE_TYPE_ID + 0 = 2)",
                        {{"MADE_AT", MadeAt}, {"UNTIL", LastDay.addDays(1)}});
}

void TNZOKReportDocumentsForm::ReloadPeriodData()
{
    FReport = {};
    const auto Newest = OpenQuery(R"(
        SELECT FIRST 1 *
        FROM NHIF_REPORT_XML_DATA
        WHERE CAST(FROM_DATE AS DATE) = :FIRST_DAY AND CAST(TO_DATE AS DATE) = :LAST_DAY
        ORDER BY ID DESC)",
                                  {{"FIRST_DAY", First()}, {"LAST_DAY", Last()}});
    lblReportState->setText(Newest->IsEmpty() ? "Няма генериран отчет за периода." : TakeReport(*Newest));
    FNotices->SetParam("SINCE", First());
    FNotices->SetParam("UNTIL", Last().addDays(1));
    if (FNotices->IsOpen())
        FNotices->Refresh();
    else
        FNotices->Open();
    RenewActions();
}

// Takes over a row of the period's newest report, and answers in words how far that came.
QString TNZOKReportDocumentsForm::TakeReport(TDataSet& Row)
{
    const QDateTime MadeAt = Row["XML_GENERATE_DATE"].AsDateTime();
    if (LacksLastPrescriptions(MadeAt, Last()))
        return Format(
            "Отчетът от %s е от преди края на периода и в него няма всички рецепти. Генерирайте го отново.",
            {FormatDateTime("dd.mm.yyyy hh:nn", MadeAt)});

    FReport.ID = Row["ID"].AsInteger();
    FReport.FileStoreID = Row["XML_FILE_STORE_ID"].AsInteger();
    FReport.FundReportID = Row["FUND_REPORT_ID"].AsInteger();
    FReport.FundNo = Row["PIS_FILE_ID"].AsString();
    FReport.IsUnderWay = !FReport.IsSent() && !Row["SENDING_SINCE"].IsNull();
    FReport.HasResult = !Row["PIS_RESULTS_FILE_STORE_ID"].IsNull();
    FReport.IsRefused = Row["PIS_RESULTS_STATUS_CODE"].AsString() == RefusedByFund;
    FReport.IsAnswered = QueryHasRows(
        "SELECT 1 FROM NHIF_REPORT_MN_DATA WHERE DATE_FROM >= :SINCE AND DATE_TO < :UNTIL AND ID > :KNOWN",
        {{"SINCE", First()}, {"UNTIL", Last().addDays(1)}, {"KNOWN", Row["LAST_NOTICE_ID"].AsInteger()}});

    QString State = Format("Генериран на %s, обща стойност %.2f, за изплащане %.2f; ",
                           {FormatDateTime("dd.mm.yyyy hh:nn", MadeAt), Row["XML_TOTAL"].AsCurrency(),
                            Row["XML_TOTAL_REIMB"].AsCurrency()});
    if (FReport.IsRefused && FReport.IsAnswered)
        State += "НЗОК не го приема, но има известие за периода: сумата му показва кой отчет е приет";
    else if (FReport.IsRefused)
        State += "НЗОК не го приема: поправете грешките и го генерирайте отново";
    else if (FReport.IsSent())
        State += "изпратен под номер " + FReport.FundNo;
    else
        State += FReport.IsUnderWay ? "изпратен, но без отговор от НЗОК" : "не е изпратен";
    if (const QString Nos = FReport.IsSent() ? UnreportedPrescriptionNos(First(), Last()) : QString();
        !Nos.isEmpty())
        State += Format("\nВ него липсват рецептите № %s, въведени след това.\n%s",
                        {Nos, HowMissingOnesArePaid(First(), Last())});
    return State;
}

bool TNZOKReportDocumentsForm::IsInvoiceRefused() const
{
    return Notice("E_INV_PIS_RESULTS_STATUS_CODE").AsString() == RefusedByFund;
}

// The next step of the half-month: the report, then each notice, then the papers. The grid moves to the first
// notice that lacks something.
TAction* TNZOKReportDocumentsForm::Due()
{
    if (FReport.ID < 0)
        return FIsChecked ? acGenerateXML : acLocalXMLGenerationLog;
    if (!FReport.IsSent())
        return FReport.IsOutdated ? acGenerateXML : acSendXML;
    if (!FReport.HasResult)
        return acCheckXML;
    if (!HasNotice() || !FReport.IsAnswered)
        return FReport.IsRefused ? acGenerateXML : acRefreshMNData;
    const int Current = FNotices->Row();
    for (int Passed = 0, Count = FNotices->RowCount(); Passed < Count; ++Passed) {
        FNotices->MoveTo((Current + Passed) % Count);
        if (!IsTrueOfNotice("MN_FILE_EXISTS"))
            return acRefreshMNData;
        if (!IsTrueOfNotice("E_INV_FILE_EXISTS"))
            return acGenerateEInvoice;
        if (!IsInvoiceSent())
            return acSendEInvoice;
        if (IsInvoiceRefused())
            return acGenerateEInvoice;
        if (Notice("E_INV_PIS_RESULTS_STATUS_CODE").IsNull())
            return acCheckEInvoice;
    }
    FNotices->MoveTo(Current);
    return acSpecBG;
}

// Sends a document, and shows how far it came, also after a failure.
void TNZOKReportDocumentsForm::Send(const TFundUpload& Upload)
{
    try {
        SendToFund(Upload);
    } catch (const EError&) {
        ReloadPeriodData();
        throw;
    }
    ReloadPeriodData();
    GoToDue();
}

void TNZOKReportDocumentsForm::GoToDue()
{
    TAction* Next = Due();
    RenewActions();
    window()->setAttribute(Qt::WA_KeyboardFocusChange); // shows the focus even before a key was pressed
    if (QPushButton* Button = ButtonOf(*Next))
        Button->setFocus(Qt::TabFocusReason);
}

void TNZOKReportDocumentsForm::PaintNotice(TGridCell& Cell) const
{
    if (!Cell.Column.Field.startsWith("E_INV") || Cell["MN_FILE_EXISTS"] != "1")
        return;
    if (Cell["E_INV_FILE_EXISTS"] != "1")
        Cell.Background = QColor(255, 170, 170);
    else if (Cell["MONTHNOTIF_PIS_FILE_ID"].isNull())
        Cell.Background = QColor(255, 255, 215);
    else if (Cell["E_INV_PIS_RESULTS_STATUS_CODE"].isNull())
        Cell.Background = QColor(166, 202, 240);
    else if (Cell["E_INV_PIS_RESULTS_STATUS_CODE"] == RefusedByFund) {
        Cell.Background = Qt::red;
        Cell.Colour = Qt::white;
    }
}

void TNZOKReportDocumentsForm::DoAfterShow()
{
    TGridForm::DoAfterShow();
    GoToDue();
    CheckGatewayService();
}

// Asks the gateway in the background. Without its answer only the steps that need it are closed.
void TNZOKReportDocumentsForm::CheckGatewayService()
{
    TServiceClient Gateway = CreateTVNConnectCommunicator();
    Gateway.WhileWaiting = TWhileWaiting::Block;
    InBackground(
        this, [Gateway] { return GetTVNConnectAvailableMethods(Gateway); },
        [this](auto Answer) {
            QString Trouble;
            try {
                if (Answer.Take().MethodVersion("NHIFServices").isEmpty())
                    Trouble = Format("Версията на TVNConnect трябва да бъде актуализирана!\n"
                                     "Моля, свържете се с екипа за поддръжка на \"%s\"!",
                                     {QApplication::applicationDisplayName()});
            } catch (const EError& Failure) {
                Trouble =
                    "Грешка при свързването с TVNConnect: " + Failure.Message() +
                    "\nЧаст от функциите няма да бъдат достъпни до отстраняването на проблема с връзката!";
            }
            FHasGateway = Trouble.isEmpty();
            lblGatewayState->setText(Trouble);
            lblGatewayState->setVisible(!FHasGateway);
            RenewActions();
            if (!FHasGateway) // the gateway may come back
                QTimer::singleShot(std::chrono::seconds(10), this,
                                   &TNZOKReportDocumentsForm::CheckGatewayService);
        });
}

void TNZOKReportDocumentsForm::acEnablePeriodControlsExecute()
{
    dtpPeriodFrom->setEnabled(true);
    dtpPeriodTo->setEnabled(true);
}

// A double click on the place at the left of "ЗАТВОРИ", where no button is, opens actions for experts.
void TNZOKReportDocumentsForm::mouseDoubleClickEvent(QMouseEvent* Event)
{
    constexpr int Width = 50;
    if (Event->position().x() < Width && Event->position().y() > ButtonOf(*acClose)->y())
        EnableAdvancedActions();
}

void TNZOKReportDocumentsForm::EnableAdvancedActions()
{
    if (!FIsAdvanced && !CheckAdminPassword())
        return;
    FIsAdvanced = true;
    for (TAction* Action : {acUpdateXMLReportFile, acLoadMNFile, acUpdateEInvoiceFile})
        Action->setVisible(true);
    ShowCustomMessage("Експертните функции са активирани!", 4);
}

QString TNZOKReportDocumentsForm::PeriodInFileNames() const
{
    return First().toString("ddMMyyyy") + '_' + Last().toString("ddMMyyyy");
}
