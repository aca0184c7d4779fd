#include "Tests/Shots/Tour.h"

#include "Library/messages/MessageForm.h"
#include "Platform/db/DatabaseError.h"
#include "Platform/forms/FileDialogs.h"
#include "Platform/forms/Guard.h"
#include "Platform/reports/LayoutLine.h"
#include "Src/core/named-settings/NamedSettings.h"
#include "Src/core/RemoteSupport.h"
#include "Src/main-window/Services.h"
#include "Src/settings/SettingsPages.h"

#include <QDateTimeEdit>
#include <QLabel>
#include <QMenu>
#include <QSpinBox>
#include <QTabWidget>

namespace {

// Three English words in a row come from the server or a library.
bool IsEnglish(const QString& Text)
{
    static const QRegularExpression Words("([A-Za-z]{2,}[:,]? +){2}[a-z]{2,}|^[^А-я]*$");
    return Text.contains(Words);
}

bool IsRefusal(const EError& Error)
{
    return !dynamic_cast<const EDatabaseError*>(&Error) && !dynamic_cast<const EAssertion*>(&Error) &&
           !dynamic_cast<const ELayoutError*>(&Error) && !IsEnglish(Error.Message());
}

} // namespace

void Shots::SetUp()
{
    qputenv("HOME", BuildPath("shots").toUtf8()); // confirmed exports write their files there
    ConnectServices();
    ASSERT_NO_FATAL_FAILURE(StartAs("Мария Петрова", "maria"));
    FGateway.emplace();
    GeneralOptions->SetAUTOMATIC_ORDER_ADDRESS(TOrderServer::FirstAddress);
    GeneralOptions->SetAUTOMATIC_ORDER_PASS(TSecret("parola"));
    GeneralOptions->SetClaimsIdentification("4711");
    FProgrammes.emplace();
    FProgrammes->Pfizer.Version = FProgrammes->Merz.Version = "0"; // which the pharmacy has already
    GeneralOptions->SetHasPfizerContract(true);
    GeneralOptions->SetPfizerServerAddress("127.0.0.1");
    GeneralOptions->SetUPLIsActive(true);
    FSharedList.emplace();
    BelongToChain();
    HearFromMaker();
    GeneralOptions->Save();
    ChangeDatabase({}, [this] {
        WriteEnvVar("ListenerPort", FDistributor.Port());
        WriteEnvVar("LastArticleOrvelUpdateDate",
                    QDate::currentDate().startOfDay()); // the catalogue was loaded today
    });
    Main->resize(1024, 740);
    ShowFailure = [this](const EError& Error) {
        EXPECT_TRUE(FIsInWindow && IsRefusal(Error)) << qPrintable(FErrand + ": " + Error.Message());
    };
    AnswerFileDialog = [this](const QString&, const QString&) {
        return FileToChoose.isEmpty() ? QStringList() : QStringList{std::exchange(FileToChoose, {})};
    };
    TForm::BeforeModal = [this](TForm& Window) {
        if (FKeys.Leave(Window))
            return true;
        FIsInWindow = true;
        const auto* Box = qobject_cast<TOrvelMessageForm*>(&Window); // a window may catch a fault itself
        EXPECT_FALSE(Box && IsEnglish(Box->Message->Text()))
            << qPrintable(FErrand + ": " + Box->Message->Text());
        if (!FPackToScan.isEmpty()) {
            QCoreApplication::processEvents();
            Return(Window);
            Scan(std::exchange(FPackToScan, {}));
            return true;
        }
        Visit(Window);
        GoOn(Window);
        Window.close();
        return true;
    };
    qApp->installEventFilter(this);
}

// Makes the pharmacy order with a chain. Its master data stays its own.
void Shots::BelongToChain()
{
    FChain.Look([](TSimulatedChain& Server) {
        Server.Orders = {{700, {900, 1, "Спешно", {{1, 40}, {2, 1}}}}, {701, {900, 1, "", {{3, 20}}, 2, 1}}};
    });
    GeneralOptions->SetQuantityCheckServicePort(QString::number(FChain.Port()));
    GeneralOptions->SetLoyaltyProgramUserName("loyalty");
    GeneralOptions->SetLoyaltyProgramPassword(TSecret("l0yal"));
    GeneralOptions->WorkingMode.SetWSServerAddress("127.0.0.1");
    GeneralOptions->WorkingMode.SetWSUserName("store");
    GeneralOptions->WorkingMode.SetWSPassword(TSecret("st0re"));
    GeneralOptions->WorkingMode.Save();
}

void Shots::HearFromMaker()
{
    GetChainHttpFolderURL.Write(FMaker.Address());
    GetWhatsNewBaseURL.Write(FMaker.Address());
    GetChainSupportFolderURL.Write(FMaker.Address());
    FMaker.Put("/", "");
    for (const char* Page : {"/info", "/news", "/howto", "/ticket.jsp"})
        FMaker.Put(Page, "<h2>За аптеките</h2><p>Новата версия брои <b>опаковките</b> сама.</p>");
    FMaker.Put("/supto/ver.ini", "[Tavorin]\r\nMajor=2\r\nReleaseDate=01.12.2026\r\n");
}

void Shots::TearDown()
{
    VisitChildren();
}

void Shots::Run(const QString& Action)
{
    FErrand = Action;
    FIsInWindow = false;
    Main->Actions().Find(Action)->Execute();
    VisitChildren();
}

void Shots::Visit(TForm& Window)
{
    const QString Name = TAlbum::NameOf(Window);
    if (FVisited.contains(Name))
        return;
    FVisited << Name;
    const QPointer<TForm> Open = &Window;
    QCoreApplication::processEvents(); // lets the window finish its opening
    for (const QString& Text : std::exchange(FEntries, {})) {
        Return(Window);
        Scan(Text);
    }
    if (const auto Step = Steps.value(Name))
        Step(Window);
    LookBack(Window);
    Keep(Window);
    FKeys.PressAll(Window);
    PressEverything(Window);
    if (Open && Open->isVisible())
        FKeys.Follow(Window);
}

void Shots::ListTwoPacks(TForm& Window)
{
    for (const char* Serial : {"GOOD1", "RECALL1"}) {
        FPackToScan = SamplePackCode(Serial);
        RunAction(Window, "acAdd");
    }
    EXPECT_EQ(Find<QListWidget>(Window, "lstCodes")->count(), 2);
}

// If a list for a period is empty, shows the last half year, for which the sample has data.
void Shots::LookBack(TForm& Window)
{
    const auto* Grid = Window.findChild<TGrid*>();
    auto* From = Window.findChild<QDateTimeEdit*>();
    if (!From || !Grid || !Grid->DataSet() || !Grid->DataSet()->IsEmpty() ||
        !QStringList{"dtpFrom", "dtpStartDate"}.contains(From->objectName()))
        return;
    From->setDate(QDate::currentDate().addMonths(-6));
    if (auto* Refresh = Window.findChild<TAction*>("acRefresh"); Refresh && Refresh->isVisible())
        Refresh->Execute();
}

void Shots::VisitChildren()
{
    FIsInWindow = true;
    for (const QPointer<TForm> Child : Main->Children())
        if (Child)
            Visit(*Child);
    for (TForm* Child : Main->Children())
        if (auto* Rows = Child->findChild<TGrid*>(); Rows && Rows->DataSet())
            Rows->DataSet()->Cancel(); // gives up a new row without data
    EXPECT_TRUE(Main->CloseChildren()) << qPrintable(FErrand);
}

static bool Holds(const QLayout& Layout, const QWidget& Control)
{
    for (int At = 0; At < Layout.count(); ++At) {
        QLayoutItem& Item = *Layout.itemAt(At);
        if (Item.widget() == &Control || (Item.layout() && Holds(*Item.layout(), Control)))
            return true;
    }
    return false;
}

// Checks faults that otherwise nobody is told of: a column whose field the data set lacks stays empty, a
// label shows its tags as text, and a control without a place in the layout covers the window.
void Shots::ExpectLegible(const QWidget& Window)
{
    for (const QWidget* Control : Window.findChildren<QWidget*>(Qt::FindDirectChildrenOnly))
        EXPECT_TRUE(!Window.layout() || !Control->isVisible() || Control->isWindow() ||
                    Control->objectName().isEmpty() || Holds(*Window.layout(), *Control))
            << qPrintable(TAlbum::NameOf(Window) + '.' + Control->objectName()) << " stands in no layout";
    for (const QLabel* Label : Window.findChildren<QLabel*>())
        EXPECT_FALSE(Label->textFormat() == Qt::PlainText && Qt::mightBeRichText(Label->text()))
            << qPrintable(TAlbum::NameOf(Window) + ": " + Label->text());
    const QString FilledByWindow = "TMultipleDocumentLookupFrm.dgrRecords.QUANTITY_ORDERED";
    for (const TGrid* Grid : Window.findChildren<TGrid*>())
        if (const TDataSet* Rows = Grid->DataSet(); Rows && Rows->IsOpen())
            for (const TGridColumn& Column : Grid->Columns()) {
                const QString Place =
                    QStringList{TAlbum::NameOf(Window), Grid->objectName(), Column.Field}.join('.');
                EXPECT_TRUE(Place == FilledByWindow || Rows->FieldIndex(Column.Field) >= 0)
                    << qPrintable(Place);
            }
}

void Shots::Keep(QWidget& Window)
{
    RenewActions();
    const auto Take = [&](const QString& Suffix) {
        ExpectLegible(Window);
        FAlbum.Keep(Window, Suffix);
        for (const QWidget* More : Window.findChildren<QWidget*>("qt_toolbar_ext_button"))
            EXPECT_FALSE(More->isVisible())
                << qPrintable(TAlbum::NameOf(Window) + " hides tools behind an arrow");
    };
    Take({});
    if (auto* Settings = Window.findChild<TSettingsPages*>()) {
        auto* Chapters = Settings->findChild<QListWidget*>();
        for (int Page = Chapters->count() - 1; Page >= 0; --Page) {
            Chapters->setCurrentRow(Page);
            if (Page > 0)
                Take(QString("-%1").arg(Page + 1));
        }
    }
    auto* Pages = Window.findChild<QTabWidget*>();
    if (!Pages)
        return;
    const int First = Pages->currentIndex();
    for (int Page = 0; Page < Pages->count(); ++Page)
        if (Page != First && Pages->isTabVisible(Page)) {
            Pages->setCurrentIndex(Page);
            Take(QString("-%1").arg(Page + 1));
        }
    Pages->setCurrentIndex(First);
}

// Presses all buttons. In a list, a stored record is opened before a new one.
void Shots::PressEverything(TForm& Window)
{
    static const QRegularExpression Ending("^ac(O[Kk]|Confirm|Close|Cancel$|Finish|Escape|Leave|Import$)");
    QList<QPointer<TAction>> Actions;
    for (TAction* Action : Window.findChildren<TAction*>())
        if (!Action->objectName().contains(Ending))
            Action->objectName() == "acEdit" ? Actions.prepend(Action) : Actions.append(Action);
    const QPointer<TForm> Open = &Window;
    for (const QPointer<TAction>& Action : Actions)
        if (Open && Open->isVisible() && Action && Action->isVisible()) {
            Action->Execute();
            if (Open)
                ExpectLegible(*Open);
        }
}

// Confirms windows that only lead to others. Each is confirmed once, since some come again after a refusal.
void Shots::GoOn(TForm& Window)
{
    static const QRegularExpression Leading("DocumentNo|Lookup|Params?D|ParamsForm|DateSelect|TypeSelect");
    const QString Name = TAlbum::NameOf(Window);
    const QString Way = Name + Window.windowTitle() + FErrand;
    if (!Window.isVisible() || !(Name.contains(Leading) || Name == AlsoConfirms) || FPassed.contains(Way))
        return;
    FPassed << Way;
    if (auto* Number = Window.findChild<QSpinBox*>("edDocumentNo"))
        Number->stepDown();
    if (Name.contains("Lookup") && Choices.contains(FErrand))
        GridRows(Window).Locate("ID", Choices[FErrand]);
    for (const char* Confirming : {"acConfirm", "acOk", "acOK"})
        if (auto* Action = Window.findChild<TAction*>(Confirming))
            Action->Execute();
}

// Closes menus and the toolkit's own dialogs, which would wait for ever.
bool Shots::eventFilter(QObject* Target, QEvent* Event)
{
    if (Event->type() == QEvent::Show && !qobject_cast<TForm*>(Target) &&
        (qobject_cast<QMenu*>(Target) || qobject_cast<QDialog*>(Target)))
        QTimer::singleShot(0, static_cast<QWidget*>(Target), &QWidget::close);
    return false;
}
