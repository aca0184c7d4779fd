#include "Src/back-office/sql-editor/SQLEditorDetailForm.h"

#include "Platform/db/SqlText.h"
#include "Platform/db/Statement.h"
#include "Platform/forms/PlainTexts.h"
#include "Platform/forms/PopupMenu.h"
#include "Src/back-office/BackOffice.h"
#include "Src/core/DailyLog.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/DataModule.h"
#include "Src/core/database/LongWork.h"
#include "Src/core/Failures.h"
#include "Src/core/Messages.h"
#include "Src/core/N18Mode.h"
#include "Src/core/ProgramClock.h"
#include "Src/core/users/Session.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/shared-ui/forms/MainMenuMirror.h"

#include <QApplication>
#include <QMenu>
#include <QRegularExpression>
#include <QScopeGuard>
#include <QTabWidget>
#include <QVBoxLayout>

namespace {

enum { EditorPage, ResultPage };

bool Matches(const QString& Sql, const char* Pattern)
{
    return Sql.contains(QRegularExpression(Pattern, QRegularExpression::CaseInsensitiveOption));
}

// "TVN_DELETE_SALE_INVOICE1 1234" as the only line stands for the call of a procedure.
QString Expanded(const QString& Typed)
{
    static const QRegularExpression Command(R"(\A[ \t]*TVN_DELETE_SALE_INVOICE([12]) (.*)\n?\z)");
    const QRegularExpressionMatch Found = Command.match(Typed);
    if (!Found.hasMatch())
        return Typed;
    return QString("SELECT * FROM SP_DELETE_SALE_INVOICE(%1, %2, %3)")
        .arg(Found.captured(2).trimmed(), Found.captured(1), QString::number(GetCurrentUserID()));
}

// False for procedures that are selected from: they may write, too.
bool OnlyReads(const QString& Sql)
{
    return Matches(Sql, R"(\A\s*(SELECT|WITH)\b)") && !Matches(Sql, R"(\bSP_|\bWITH\s+LOCK\b)");
}

// The statements of a script; a procedure or a block comes alone, unless SET TERM says where it ends.
QStringList StatementsOf(const QString& Sql)
{
    return Matches(Sql, R"(\bBEGIN\b)") && !Matches(Sql, R"(\bSET\s+TERM\b)") ? QStringList(Sql)
                                                                              : SplitScript(Sql);
}

QString HistoryEntry(const QDateTime& Time, const QString& Text)
{
    return "\n/* " + Time.toString("dd.MM.yyyy HH:mm:ss") + " */\n\n" + Text + '\n';
}

} // namespace

TForm* NewSQLEditorForm(const std::function<bool()>& IsAdministrator)
{
    if (!IsAdministrator())
        throw EAbort();
    return new TSQLEditorDetailForm(IsAdministrator);
}

TSQLEditorDetailForm::TSQLEditorDetailForm(std::function<bool()> IsAdministrator)
    : TTVNForm("SQL Редактор"), FIsAdministrator(std::move(IsAdministrator))
{
    Connect();
    acCheck->setToolTip("Проверка на скрипта (Ctrl + F9)");
    acRun->setToolTip("Стартиране на скрипта (F9)");
    acTemplates->setToolTip("SQL Заготовки");
    reSQLLog->setReadOnly(true);
    reSQLLog->setMaximumHeight(fontMetrics().height() * 6);
    seLog->setReadOnly(true);
    seSQLCode->SetNames(FillStringsFromQuery(R"(
        SELECT TRIM(RDB$RELATION_NAME) NAME FROM RDB$RELATIONS WHERE RDB$SYSTEM_FLAG = 0
        UNION SELECT TRIM(RDB$PROCEDURE_NAME) FROM RDB$PROCEDURES
        UNION SELECT TRIM(RDB$FIELD_NAME) FROM RDB$RELATION_FIELDS WHERE RDB$SYSTEM_FLAG = 0)",
                                             "NAME"));
    (new QVBoxLayout(FResultPlace))->setContentsMargins({});
    FResultPlace->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
    FPages = static_cast<QTabWidget*>(Pages({{"SQL Редактор", {{seSQLCode}, {reSQLLog}}},
                                             {"Резултат", {{FResultPlace}}},
                                             {"История", {{seLog}}}}));
    Lay({{Toolbar({acCheck, acRun, nullptr, acCommit, acRollback, nullptr, acTemplates})},
         {FPages},
         {acClose}});
    resize(fontMetrics().horizontalAdvance('0') * 110, fontMetrics().height() * 30);
    LoadHistory();
}

TSQLEditorDetailForm::~TSQLEditorDetailForm()
{
    delete FResultGrid; // before its rows
}

void TSQLEditorDetailForm::Connect()
{
    FDatabase.Disconnect();
    FUnconfirmed.clear();
    FDatabase.ConnectLike(DM->MainDatabase);
    FDatabase.WatchServer();
}

void TSQLEditorDetailForm::LoadHistory()
{
    QString History;
    ForEachRow(DM->MainTransaction, "SELECT * FROM SP_LOAD_SQL_EDITOR_LOG(:USER_ID)",
               {{"USER_ID", GetCurrentUserID()}}, [&](const TStatement& Row) {
                   History += HistoryEntry(Row.Value(0).toDateTime(), Row.Value(1).toString());
               });
    seLog->setPlainText(History);
}

// Writes the log, but goes on without it: the editor is also the tool for a database that is out of order.
void TSQLEditorDetailForm::AddToHistory(const QString& Typed)
{
    const QDateTime Now = N18Now();
    QTextCursor(seLog->document()).insertText(HistoryEntry(Now, Typed));
    try {
        ChangeDatabase({}, [&] {
            ExecSQL(
                "INSERT INTO SQL_EDITOR_LOG VALUES (NEXT VALUE FOR SQL_EDITOR_LOG_ID, :USER_ID, :RUN_AT, :TEXT)",
                {{"USER_ID", GetCurrentUserID()}, {"RUN_AT", Now}, {"TEXT", Typed}});
        });
    } catch (const EError& Error) {
        WriteDailyLog(Error.Message());
    }
}

void TSQLEditorDetailForm::ShowingFailure(const std::function<void()>& Work)
{
    reSQLLog->clear();
    QApplication::setOverrideCursor(Qt::WaitCursor);
    const auto Restore = qScopeGuard(QApplication::restoreOverrideCursor);
    // Ends the transaction, unless something is unconfirmed: the window may stay open all day, and meanwhile
    // the server would keep old versions of rows.
    const auto EndReading = [this] {
        if (FUnconfirmed.isEmpty())
            FTransaction.Rollback();
    };
    try {
        Work();
        EndReading();
    } catch (const EAbort&) {
        reSQLLog->setPlainText(FUnconfirmed.isEmpty()
                                   ? "Изпълнението е прекъснато."
                                   : "Изпълнението е прекъснато. Има непотвърдени промени.");
        EndReading();
        throw;
    } catch (const EError& Error) {
        FPages->setCurrentIndex(EditorPage);
        reSQLLog->setPlainText(Error.Message());
        if (IsLostConnection(Error)) { // another window that needed its rows may have cut it off
            Connect();
            throw EError("Връзката на редактора беше прекъсната. Непотвърдените промени са отменени. "
                         "Проверете ги, преди да продължите.");
        }
        EndReading();
        throw;
    }
}

void TSQLEditorDetailForm::acCheckExecute()
{
    ShowingFailure([this] {
        for (const QString& Sql : StatementsOf(seSQLCode->toPlainText()))
            const TStatement Prepared(FTransaction, Sql);
    });
    reSQLLog->setPlainText("Няма грешки.");
}

void TSQLEditorDetailForm::acRunExecute()
{
    const QString Typed = seSQLCode->toPlainText(), Sql = Expanded(Typed);
    if (N18Mode && Matches(Sql, R"(\bSP_DELETE_SALE_INVOICE\b)"))
        throw EError("Непозволена команда! СУПТО (Наредба Н-18)");
    AddToHistory(Typed);
    if (Matches(Sql, R"(\A\s*COMMIT(\s+WORK)?[\s;]*\z)"))
        return acCommitExecute();
    if (Matches(Sql, R"(\A\s*ROLLBACK(\s+WORK)?[\s;]*\z)"))
        return acRollbackExecute();
    ShowingFailure([&] { Run(Sql); });
    FPages->setCurrentIndex(ResultPage);
    FResultGrid->setFocus();
}

// Reads anew what the program keeps in memory.
static void ReloadWhatChanged(const QString& Statements)
{
    if (Matches(Statements, "TVN_ENV_VARS") && Matches(Statements, "NZOKLastUpdate"))
        GeneralOptions->ReloadNZOKUpdateDates();
    if (Matches(Statements, "SP_FIX_NZOK_NEXT_EXPORT_NO"))
        GeneralOptions->ReloadNZOKNextExportNo();
}

void TSQLEditorDetailForm::Run(const QString& Sql)
{
    TFieldDefs Fields;
    std::vector<QVariantList> Found;
    QString Written, Settled;
    const auto Note = qScopeGuard([&] { FUnconfirmed += Written; });
    const QStringList Statements = StatementsOf(Sql);
    const auto Execute = [&](TStatement& Statement, const QString& Text) {
        Statement.Execute();
        if (!FTransaction.IsActive()) // that was a COMMIT or a ROLLBACK
            Settled += std::exchange(FUnconfirmed, {}) + std::exchange(Written, {});
        else if (!OnlyReads(Text))
            Written += Text + '\n';
    };
    DoLongWork(FDatabase, "Изпълнение на скрипта! Моля, изчакайте...", [&] {
        for (const QString& Earlier : Statements.mid(0, Statements.size() - 1)) {
            TStatement Statement(FTransaction, Earlier);
            Execute(Statement, Earlier);
        }
        TStatement Statement(FTransaction, Statements.value(Statements.size() - 1));
        Execute(Statement, Statements.last());
        for (const TColumn& Column : Statement.Columns())
            Fields.push_back({Column.Field.Name, Column.Field.Type, Column.Field.Size});
        if (Fields.empty()) {
            Fields = {{"Променени редове", TFieldType::LargeInt}};
            Found = {{Statement.AffectedRows()}};
            return;
        }
        while (Statement.Fetch()) {
            QVariantList& Row = Found.emplace_back();
            for (int Column = 0; Column < static_cast<int>(Fields.size()); ++Column)
                Row += Statement.Value(Column);
        }
    });
    ReloadWhatChanged(Settled);
    // Joined tables may bring several columns of one name.
    for (auto Field = Fields.begin(); Field != Fields.end(); ++Field)
        while (std::ranges::count(Fields.begin(), Field, Field->Name, &TFieldDef::Name) > 0)
            Field->Name += '_';
    auto Rows = std::make_unique<TMemTable>(Fields);
    Rows->Open();
    for (const QVariantList& Row : Found)
        Rows->AppendRow(Row);
    Rows->First();
    ShowResult(std::move(Rows));
}

void TSQLEditorDetailForm::ShowResult(std::unique_ptr<TMemTable> Rows)
{
    delete FResultGrid;
    FResult = std::move(Rows);
    FResultGrid = TakeControl("dgrResult", new TGrid);
    FResultGrid->SetDataSet(FResult.get());
    for (const TFieldDef& Field : FResult->FieldDefs())
        if (Field.Type == TFieldType::Blob || Field.Type == TFieldType::Memo)
            if (FResultGrid->HasColumn(Field.Name))
                FResultGrid->Change(Field.Name, Sorted(false));
    FResultPlace->layout()->addWidget(FResultGrid);
}

void TSQLEditorDetailForm::acCommitExecute()
{
    if (FTransaction.IsActive())
        ShowingFailure([this] { FTransaction.Commit(); });
    ReloadWhatChanged(FUnconfirmed);
    BackToEditor();
}

void TSQLEditorDetailForm::acRollbackExecute()
{
    if (FTransaction.IsActive())
        ShowingFailure([this] { FTransaction.Rollback(); });
    BackToEditor();
}

void TSQLEditorDetailForm::BackToEditor()
{
    FUnconfirmed.clear();
    reSQLLog->clear();
    FPages->setCurrentIndex(EditorPage);
    seSQLCode->setFocus();
}

void TSQLEditorDetailForm::acTemplatesExecute()
{
    if (GeneralOptions->WorkingMode.UseVirelan() && !FTemplatesUnlocked) {
        ShowWarning("Тази функция е забранена в режим на работа във верига.");
        return;
    }
    auto* Menu = NewPopupMenu(this);
    ForEachRow(DM->MainTransaction,
               "SELECT TEMPLATE_NAME, SQL_TEXT FROM SQL_TEMPLATES WHERE IS_TEMPLATE_ACTIVE = 'T' ORDER BY ID",
               {}, [&](const TStatement& Row) {
                   Menu->addAction(AsCaption(Row.Value(0).toString().trimmed()), this,
                                   [this, Sql = Row.Value(1).toString()] {
                                       seSQLCode->setPlainText(Sql);
                                       FPages->setCurrentIndex(EditorPage);
                                   });
               });
    if (Menu->isEmpty())
        Menu->addAction("Няма заготовки")->setEnabled(false);
    PopUpAtButton(*Menu, *acTemplates);
}

bool TSQLEditorDetailForm::KeyPreview(QKeyEvent& Key)
{
    const bool Unlocks = Key.modifiers() == (Qt::ControlModifier | Qt::AltModifier | Qt::ShiftModifier);
    if (!Unlocks || FTemplatesUnlocked || !GeneralOptions->WorkingMode.UseVirelan())
        return false;
    FTemplatesUnlocked = FIsAdministrator();
    return true;
}

bool TSQLEditorDetailForm::CloseQuery(int&)
{
    if (FUnconfirmed.isEmpty())
        return true;
    const int Answer = ConfirmYesNoCancel("Има непотвърдени промени. Да бъдат ли потвърдени?");
    if (Answer == mrYes)
        acCommitExecute();
    else if (Answer == mrNo)
        acRollbackExecute();
    return FUnconfirmed.isEmpty();
}
