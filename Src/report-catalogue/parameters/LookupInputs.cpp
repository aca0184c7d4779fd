#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/nomenclatures/lookups/MisplacedScans.h"
#include "Src/report-catalogue/parameters/MultipleInvDocsLookupForm.h"
#include "Src/report-catalogue/parameters/ReportInputControl.h"
#include "Src/report-catalogue/parameters/ReportLookups.h"
#include "Src/report-catalogue/parameters/RptCommonParamDialog.h"

#include <QBoxLayout>
#include <QCoreApplication>
#include <QKeyEvent>
#include <QPushButton>
#include <QScreen>
#include <QShortcut>
#include <QTimer>

namespace {

using TArticlesOffered = std::function<TReportArticles()>;

TLookupField* NewCodeField(const QString& Name, const QString& Prompt = {})
{
    constexpr int LongestText = 200;
    auto* Field = new TLookupField(Prompt);
    Field->NoCode.clear();
    Field->Show({});
    Field->edCode->setObjectName(Name);
    Field->edCode->setMaxLength(LongestText);
    return Field;
}

TLookupField* NewArticleField(const QString& Name, const TArticlesOffered& Offered,
                              const QString& Prompt = {})
{
    TLookupField* Field = NewCodeField(Name, Prompt);
    Field->Find = [Offered](const QString& Typed) { return Offered().Find(Typed); };
    Field->Pick = [Offered](int Current) { return Offered().Pick(Current); };
    if (ReadScannedCodes)
        ReadScannedCodes(*Field->edCode);
    return Field;
}

int NoIn(const TLookupField& Field)
{
    return Field.Record() ? Field.Record()->No : TReportChoices::All;
}

void AddChosenArticle(TReportChoices& Choices, const TLookupField& Field)
{
    if (!Field.Record() || Choices.ArticleIDs.contains(NoIn(Field)))
        return;
    Choices.ArticleIDs += NoIn(Field);
    Choices.ArticleList += Field.edCode->text() + '=' + Field.Record()->Name;
}

// One record, which is remembered by its number.
class TRecordInput : public TReportInputControl {
public:
    using TLoad = std::function<TLookupField::TFound(int ID)>;

    TRecordInput(const QString& Label, TLookupField* Field, TLoad Load)
        : FLabel(Label), FField(Field), FLoad(std::move(Load))
    {
        Rows = {{Label, Main = Field}};
    }

    QString Chosen() const override { return FField->Record() ? FLabel + ' ' + Name() : QString(); }
    void Restore(const TSettings& R) override { Show(R.Read(Key(), TReportChoices::All)); }
    void Store(TSettings& R) const override { R.Write(Key(), NoIn(*FField)); }

protected:
    QString Name() const { return FField->Record() ? FField->Record()->Name : QString(); }
    QString Key() const { return FField->edCode->objectName(); }
    void Show(int ID)
    {
        if (ID != TReportChoices::All)
            FField->Show(FLoad(ID));
    }

    const QString FLabel;
    TLookupField* const FField;
    const TLoad FLoad;
};

class TArticleInput : public TRecordInput {
public:
    TArticleInput(const TReportArticles& Known, const TArticlesOffered& Offered, bool IsRequired)
        : TRecordInput(
              "Стока:", NewArticleField("edArticle", Offered, IsRequired ? "Изберете стока" : "Всички"),
              [Known](int ID) { return Known.Load(ID); })
    {}

    void Begin(const TReportChoices& Preset) override { Show(Preset.ArticleID); }
    void Read(TReportChoices& Choices) const override
    {
        Choices.ArticleID = NoIn(*FField);
        Choices.ArticleName = Name();
        Choices.ArticleIDs.clear();
        Choices.ArticleList.clear();
        AddChosenArticle(Choices, *FField);
    }
};

class TCustomerInput : public TRecordInput {
public:
    TCustomerInput(bool IsPatient, bool IsRequired)
        : TRecordInput(IsPatient ? "Пациент:" : "Клиент:",
                       NewCodeField("edCustomer", IsRequired ? "" : "Всички"), LoadReportCustomer)
    {
        FField->edCode->setProperty(TakesCodes, true); // customers' cards
        FField->Find = FindCustomerByText;
        FField->Pick = [IsPatient](int Current) { return LookupCustomer(Current, IsPatient); };
    }

    void Begin(const TReportChoices& Preset) override { Show(Preset.CustomerID); }
    void Read(TReportChoices& Choices) const override
    {
        Choices.CustomerID = NoIn(*FField);
        Choices.CustomerName = IsAnswered() ? Name() : "Всички";
    }
};

class TDoctorInput : public TRecordInput {
public:
    TDoctorInput() : TRecordInput("Лекар:", NewCodeField("edDoctor"), LoadReportDoctor)
    {
        FField->Find = FindReportDoctor;
        FField->Pick = LookupDoctor;
    }

    void Begin(const TReportChoices& Preset) override { Show(Preset.DoctorID); }
    void Read(TReportChoices& Choices) const override { Choices.DoctorID = NoIn(*FField); }
};

// Asks for a range of the fund's codes. An end that is left empty is open.
class TCodeRangeInput : public TReportInputControl {
public:
    TCodeRangeInput() { Rows = {{"От лекарство:", Main = FStart}, {"До лекарство:", FEnd}}; }

    void Read(TReportChoices& Choices) const override
    {
        const TReportChoices Open;
        Choices.StartArticle = EndIn(*FStart, Open.StartArticle);
        Choices.EndArticle = EndIn(*FEnd, Open.EndArticle);
    }

    QString Chosen() const override
    {
        QStringList Ends;
        if (const auto& Start = FStart->Record())
            Ends += "От лекарство: " + Start->Code + ' ' + Start->Name;
        if (const auto& End = FEnd->Record())
            Ends += "До лекарство: " + End->Code + ' ' + End->Name;
        return Ends.join("; ");
    }

    void Restore(const TSettings& R) override
    {
        for (TLookupField* Field : {FStart, FEnd})
            Field->Show(OfFund().Load(R.Read(Field->edCode->objectName(), TReportChoices::All)));
    }

    void Store(TSettings& R) const override
    {
        for (const TLookupField* Field : {FStart, FEnd})
            R.Write(Field->edCode->objectName(), NoIn(*Field));
    }

private:
    static TReportArticles OfFund() { return {.ByNZOKCode = true}; }

    static TReportChoices::TRangeEnd EndIn(const TLookupField& Field, const TReportChoices::TRangeEnd& Open)
    {
        const auto& Article = Field.Record();
        if (!Article)
            return Open;
        const QVariant Name = GetQueryValue("SELECT NAME FROM ARTICLE WHERE ID = :ID", {{"ID", Article->No}});
        return {Article->Code.toUpper(), Article->No, Name.toString(), Article->Name};
    }

    TLookupField* const FStart = NewArticleField("edStartArticle", OfFund);
    TLookupField* const FEnd = NewArticleField("edEndArticle", OfFund);
};

// Any number of articles, a row for each; Enter opens the next, so that packs can be scanned one after
// another. Five are in sight; the last one stays, emptied.
class TArticleListInput : public TReportInputControl {
public:
    TArticleListInput(bool ByNZOKCode, TArticlesOffered Offered)
        : FByNZOKCode(ByNZOKCode), FOffered(std::move(Offered))
    {
        constexpr int RowsInSight = 5;
        FLines->setContentsMargins({});
        AddArticleRow();
        FBox = new TGrowingBox(FContent, RowsInSight * FContent->sizeHint().height() +
                                             (RowsInSight - 1) * std::max(FLines->spacing(), 0));
        auto* Add = Button("sbAddArticleFilter", "&Добави стока (F5)", "Добави филтър по стока ...");
        new QShortcut(Qt::Key_F5, Add, [Add] { Add->click(); });
        QObject::connect(Add, &QPushButton::clicked, Add, [this] { BeginNext(); });
        Rows = {{"Стока:", FBox}, {Add}};
    }

    void Read(TReportChoices& Choices) const override
    {
        Choices.ArticleIDs.clear();
        Choices.ArticleList.clear();
        for (const TLookupField* Field : FFields)
            AddChosenArticle(Choices, *Field);
    }

    QString Chosen() const override
    {
        QStringList Names;
        for (const TLookupField* Field : FFields)
            if (Field->Record())
                Names += Field->Record()->Name;
        Names.removeDuplicates();
        return Names.isEmpty() ? QString() : "Стока: " + Names.join(", ");
    }

    void Restore(const TSettings& R) override { Show(SplitIDs(R.Read("ArticleIDs", ""))); }

    void Begin(const TReportChoices& Preset) override
    {
        if (!FFields.front()->Record())
            Show(Preset.ArticleIDs);
    }

    void Store(TSettings& R) const override
    {
        TReportChoices Choices;
        Read(Choices);
        R.Write("ArticleIDs", JoinIDs(Choices.ArticleIDs));
    }

private:
    static QPushButton* Button(const QString& Name, const QString& Caption, const QString& Hint)
    {
        auto* Result = New<QPushButton>(Name, Caption);
        Result->setAutoDefault(false);
        Result->setToolTip(Hint);
        Result->setFocusPolicy(Qt::NoFocus); // for the mouse; the next pack's Enter would press it
        return Result;
    }

    void Show(const QList<int>& ArticleIDs)
    {
        for (const int ID : ArticleIDs)
            if (const TLookupField::TFound Article = TReportArticles{FByNZOKCode}.Load(ID))
                (FFields.back()->Record() ? AddArticleRow() : FFields.back())->Show(Article);
        Measure();
    }

    TLookupField* AddArticleRow()
    {
        const QString No = QString::number(FMade++);
        TLookupField* Field = NewArticleField("edArticleItem" + No, FOffered);
        auto* Remove =
            Button("sbRemoveArticleFilterItem" + No, "Премахни (F8)", "Премахни филтъра по стока ...");
        QObject::connect(Remove, &QPushButton::clicked, Field, [this, Field] { RemoveArticleRow(Field); });
        auto* Line = new QHBoxLayout(new QWidget(FContent));
        new QShortcut(
            Qt::Key_F8, Line->parentWidget(), [Remove] { Remove->click(); }, Qt::WidgetWithChildrenShortcut);
        auto* Enter = new QShortcut(Field);
        Enter->setKeys({Qt::Key_Return, Qt::Key_Enter});
        Enter->setContext(Qt::WidgetWithChildrenShortcut);
        QObject::connect(Enter, &QShortcut::activated, Field, [this, Field] { LeadOn(*Field); });
        Line->setContentsMargins({});
        Line->addWidget(Field);
        Line->addWidget(Remove);
        FLines->addWidget(Line->parentWidget());
        FFields += Field;
        Main = FFields.front();
        return Field;
    }

    void BeginNext()
    {
        TLookupField* Before = FFields.back();
        TLookupField* Field = AddArticleRow();
        QWidget::setTabOrder(Before->edCode, Field->edCode);
        Field->parentWidget()->show();
        Field->setFocus();
        Refit();
    }

    // Goes on to the next field, but stays where a code names nothing.
    void LeadOn(const TLookupField& Field)
    {
        const bool IsEmpty = Field.edCode->text().isEmpty();
        if (!Field.edCode->CommitEntry() || (!Field.Record() && !IsEmpty))
            return;
        if (Field.Record() && &Field == FFields.back())
            return BeginNext();
        QKeyEvent Tab(QEvent::KeyPress, Qt::Key_Tab, Qt::NoModifier);
        QCoreApplication::sendEvent(Field.edCode, &Tab);
    }

    void RemoveArticleRow(TLookupField* Field)
    {
        if (FFields.size() == 1)
            return Field->Show({});
        FFields.removeOne(Field);
        Main = FFields.front();
        FFields.back()->setFocus();
        Field->parentWidget()->hide();
        Field->parentWidget()->deleteLater();
        Refit();
    }

    // Tells the boxes around the rows that there are more or fewer.
    void Measure()
    {
        for (QWidget* Around = FContent; Around; Around = Around->parentWidget()) {
            if (Around->layout())
                Around->layout()->activate();
            Around->updateGeometry();
        }
    }

    // Also fits the window to the rows.
    void Refit()
    {
        Measure();
        QWidget* Window = FContent->window();
        const QRect Room = Window->screen()->availableGeometry();
        const int Highest = Room.height() - (Window->frameGeometry().height() - Window->height());
        Window->resize(Window->width(), std::min(Window->sizeHint().height(), Highest));
        if (const int Below = Window->frameGeometry().bottom() - Room.bottom(); Below > 0)
            Window->move(Window->x(), Window->y() - Below);
        QTimer::singleShot(0, FBox, [Box = FBox] { Box->ensureWidgetVisible(Box->window()->focusWidget()); });
    }

    const bool FByNZOKCode;
    const TArticlesOffered FOffered;
    QWidget* const FContent = new QWidget;
    QVBoxLayout* const FLines = new QVBoxLayout(FContent);
    TGrowingBox* FBox = nullptr;
    QList<TLookupField*> FFields;
    int FMade = 0;
};

// Inventory protocols, typed as their numbers with commas between.
class TInvProtocolsInput : public TReportInputControl {
public:
    TInvProtocolsInput()
    {
        Rows = {{"Инв. протоколи:", Main = FField}};
        FField->Find = [this](const QString& Typed) { return Take("DOCUMENT_NO", SplitIDs(Typed)); };
        FField->Pick = [this](int) {
            QList<int> IDs = FIDs;
            return SelectMarkedInvDocs(IDs, FField->window()) ? Take("ID", IDs) : TLookupField::TFound();
        };
    }

    void Read(TReportChoices& Choices) const override
    {
        Choices.InvProtocolIDs = FIDs;
        Choices.InvProtocolNumbers = Numbers();
    }

    QString Chosen() const override { return FIDs.isEmpty() ? QString() : "Инв. протоколи: " + Numbers(); }
    void Restore(const TSettings& R) override { FField->Show(FField->Find(R.Read("edInvProtocol", ""))); }
    void Store(TSettings& R) const override { R.Write("edInvProtocol", Numbers()); }

private:
    QString Numbers() const { return FField->Record() ? FField->Record()->Code : QString(); }

    TLookupField::TFound Take(const QString& Column, const QList<int>& Values)
    {
        FIDs.clear();
        if (Values.isEmpty())
            return {};
        QStringList Found;
        const QString Sql = "SELECT ID, DOCUMENT_NO FROM INV_COR WHERE DOCUMENT_TYPE_ID = 2" +
                            Only(Column, Values) + " ORDER BY ID";
        for (const TKeyItem& Protocol : FillKeyedListsFromQuery(Sql, "ID", "DOCUMENT_NO")) {
            FIDs += Protocol.Key;
            Found += Protocol.Text;
        }
        if (FIDs.isEmpty())
            return {};
        return TLookupField::TRecord{FIDs.front(), Found.join(", "), Found.join(',')};
    }

    TLookupField* const FField = NewCodeField("edInvProtocol");
    QList<int> FIDs;
};

} // namespace

TNewInput NewLookupInput(TReportInput Type, const TRptCommonParamDialog& Dialog)
{
    const bool ByNZOKCode = Type == riArticleByNZOKCode || Type == riArticlesByNZOKCode;
    const auto Offered = [ByNZOKCode, &Dialog] {
        const TReportChoices Entered = Dialog.Entered();
        return TReportArticles{ByNZOKCode, Entered.GroupIDs, Entered.ProducerID, Dialog.OffersNotSalable,
                               Dialog.ListedDrugs};
    };
    const auto Param = std::ranges::find(Dialog.InputParams, Type, &TReportInputParam::InputType);
    const bool IsRequired = Param != Dialog.InputParams.end() && Param->Required;
    switch (Type) {
    case riArticle:
    case riArticleByNZOKCode:
        return std::make_unique<TArticleInput>(
            TReportArticles{.ByNZOKCode = ByNZOKCode, .IncludeNotSalable = Dialog.OffersNotSalable}, Offered,
            IsRequired);
    case riArticles:
    case riArticlesByNZOKCode:
        return std::make_unique<TArticleListInput>(ByNZOKCode, Offered);
    case riNZOKCodeRange:
        return std::make_unique<TCodeRangeInput>();
    case riCustomer:
    case riPatient:
        return std::make_unique<TCustomerInput>(Type == riPatient, IsRequired);
    case riDoctor:
        return std::make_unique<TDoctorInput>();
    case riInvProtocols:
        return std::make_unique<TInvProtocolsInput>();
    default:
        return nullptr;
    }
}
