#include "Src/report-catalogue/parameters/RptCommonParamDialog.h"

#include "Library/Controls/DVEdit.h"
#include "Library/Controls/DVObjectControls.h"
#include "Library/settings/FormStore.h"
#include "Platform/settings/Registry.h"
#include "Src/report-catalogue/parameters/ReportInputControl.h"
#include "Src/shared-ui/choosing/LookupField.h"

#include <QLabel>
#include <QRegularExpression>
#include <QScrollBar>

namespace {

QString SettingsKey(const QString& SettingsName)
{
    return SettingsName.isEmpty() ? QString("") : R"(Software\Dravik\Tavorin\RptCommonFrm_)" + SettingsName;
}

struct TRptCommonFrm : TDVDialogFrm {
    using TDVDialogFrm::TDVDialogFrm;
    TDVFormStore FormStore{*this};
};

// The dialog's own PARAMETERs, which it reads itself. Choices, ticks and numbers are remembered. The numbers
// count days or packs.
class TOwnInputs : public TReportInputControl {
public:
    TOwnInputs(TLayoutRows Own, const QStringList& NotRemembered)
    {
        Rows = std::move(Own);
        for (const TLayoutRow& Row : Rows)
            for (const TLayoutCell& Cell : Row) {
                if (TDVEdit* Number = NumberEdit(Cell.Widget()))
                    Number->Range = {0, 9999};
                if (Cell.Widget() && !NotRemembered.contains(Cell.Widget()->objectName()))
                    FKept += Cell.Widget();
            }
    }

    void Read(TReportChoices&) const override {}

    QString Chosen() const override
    {
        QStringList All;
        for (const TLayoutRow& Row : Rows)
            All += InWords(Row);
        All.removeAll(QString());
        return All.join("; ");
    }

    void Restore(const TSettings& R) override
    {
        for (QWidget* Control : FKept) {
            const QString Name = Control->objectName();
            if (!R.Has({}, Name))
                continue;
            if (auto* Box = qobject_cast<QCheckBox*>(Control)) {
                Box->setChecked(R.Read(Name, false));
            } else if (auto* Combo = dynamic_cast<TDVObjectComboBox*>(Control)) {
                const int First = Combo->KeyValue();
                Combo->SetKeyValue(R.Read(Name, First));
                if (Combo->currentIndex() < 0)
                    Combo->SetKeyValue(First);
            } else if (auto* Number = NumberEdit(Control)) {
                Number->SetValue(R.Read(Name, 0));
            }
        }
    }

    void Store(TSettings& R) const override
    {
        for (QWidget* Control : FKept) {
            const QString Name = Control->objectName();
            if (const auto* Box = qobject_cast<const QCheckBox*>(Control)) {
                R.Write(Name, Box->isChecked());
            } else if (const auto* Combo = dynamic_cast<const TDVObjectComboBox*>(Control)) {
                R.Write(Name, Combo->KeyValue());
            } else if (const auto* Number = NumberEdit(Control)) {
                R.Write(Name, Number->Value().toInt());
            }
        }
    }

private:
    QList<QWidget*> FKept;

    static TDVEdit* NumberEdit(QWidget* Control)
    {
        auto* Edit = dynamic_cast<TDVEdit*>(Control);
        return Edit && Edit->EditDataType == etInteger ? Edit : nullptr;
    }

    static QString InWords(const TLayoutRow& Row)
    {
        QStringList Words;
        for (const TLayoutCell& Cell : Row) {
            Words += Cell.Text() ? *Cell.Text() : TextOf(Cell.Widget());
            if (!Cell.Text() && Words.last().isEmpty())
                return {};
        }
        return Words.join(' ');
    }

    // What the control says as a filter; empty where it narrows nothing.
    static QString TextOf(const QWidget* Control)
    {
        if (!Control || !Control->isEnabled())
            return {};
        if (const auto* Box = qobject_cast<const QCheckBox*>(Control))
            return TickedInWords(*Box);
        if (const auto* Combo = qobject_cast<const QComboBox*>(Control))
            return Combo->currentText() == "Всички" ? QString() : Combo->currentText();
        const QString Text = Control->property("text").toString().trimmed();
        return Text == "0" ? QString() : Text;
    }
};

QString PeriodInWords(const TReportChoices& Chosen)
{
    if (!Chosen.StartDate.isValid() || !Chosen.EndDate.isValid())
        return {};
    const TReportChoices WholeDays;
    const QString From = Chosen.StartDate.toString("dd.MM.yyyy г."),
                  To = Chosen.EndDate.toString("dd.MM.yyyy г.");
    if (Chosen.StartTime != WholeDays.StartTime || Chosen.EndTime != WholeDays.EndTime)
        return QString("от %1 %2 до %3 %4")
            .arg(From, Chosen.StartTime.toString(), To, Chosen.EndTime.toString());
    return From == To ? "за " + From : "от " + From.chopped(3) + " до " + To;
}

} // namespace

QString TickedInWords(const QCheckBox& Box)
{
    static const QRegularExpression With("^(Включи|Включвай|Покажи) (?=([сз])?)");
    QString Caption = Box.text().remove('&');
    if (!Box.isChecked() || Caption.startsWith("Групирай"))
        return {};
    if (const auto Found = With.match(Caption); Found.hasMatch())
        Caption.replace(0, Found.capturedLength(), Found.captured(2).isEmpty() ? "с " : "със ");
    return Caption.replace("Изключи ", "без ")
        .replace("Филтрирай датата", "по датата")
        .replace("Показвай количествата", "количествата са");
}

TGrowingBox::TGrowingBox(QWidget* Content, int MaxHeight) : FMaxHeight(MaxHeight)
{
    setWidget(Content);
    setWidgetResizable(true);
    setFrameShape(NoFrame);
    setFocusPolicy(Qt::NoFocus);
    setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
}

QSize TGrowingBox::sizeHint() const
{
    const QSize Content = widget()->sizeHint();
    return {Content.width() + verticalScrollBar()->sizeHint().width(),
            std::min(Content.height(), FMaxHeight)};
}

QSize TGrowingBox::minimumSizeHint() const
{
    return {sizeHint().width(), std::min(sizeHint().height(), QScrollArea::minimumSizeHint().height())};
}

TReportInputParam Required(TReportInput InputType)
{
    TReportInputParam Input(InputType);
    Input.Required = true;
    return Input;
}

TReportInputParam Forgotten(TReportInput InputType)
{
    TReportInputParam Input(InputType);
    Input.Forgotten = true;
    return Input;
}

TRptCommonParamDialog::TRptCommonParamDialog(std::vector<TReportInputParam> Inputs)
    : InputParams(std::move(Inputs))
{}

TRptCommonParamDialog::~TRptCommonParamDialog() = default;

bool TRptCommonParamDialog::HasInputParam(TReportInput InputType) const
{
    return std::ranges::count(InputParams, InputType, &TReportInputParam::InputType) > 0;
}

std::unique_ptr<TDVDialogFrm> TRptCommonParamDialog::CreateForm()
{
    constexpr int LinesInSight = 40, AroundCaption = 24;
    if (Caption.isEmpty())
        Caption = "Параметри на справката";
    if (!HasInputParam(riOwn))
        InputParams.push_back(riOwn);
    if (SortFields.empty())
        std::erase_if(InputParams, [](const TReportInputParam& Input) { return Input.InputType == riSort; });

    const std::unique_ptr<TDVDialogFrm> Plain = TDVDialog::CreateForm(); // makes the own controls
    FInputs.clear();
    TLayoutRows All;
    for (const TReportInputParam& Param : InputParams) {
        const TReportInput Type = Param.InputType;
        Check(std::ranges::count(InputParams, Type, &TReportInputParam::InputType) == 1,
              "An input of " + Caption + " is asked for twice");
        TNewInput Input =
            Type == riOwn ? std::make_unique<TOwnInputs>(Rows(), NotRemembered) : NewPeriodInput(Type);
        if (!Input)
            Input = NewChoiceInput(Type, SortFields);
        if (!Input)
            Input = NewLookupInput(Type, *this);
        All.insert(All.end(), Input->Rows.begin(), Input->Rows.end());
        FInputs.push_back(std::move(Input));
    }
    auto Form = std::make_unique<TRptCommonFrm>(*this);
    Form->FormStore.Key = SettingsKey(SettingsName);
    Form->FormStore.StoredProps = sfpLeft | sfpTop;
    Form->Lay({{new TGrowingBox(Panel(All), Form->fontMetrics().height() * LinesInSight)}});
    const QFontMetrics Letters = Form->fontMetrics(); // a caption is bold, and stands between buttons
    Form->setMinimumWidth(Letters.horizontalAdvance(Caption) * 6 / 5 +
                          Letters.horizontalAdvance('0') * AroundCaption);
    return Form;
}

void TRptCommonParamDialog::InitForm()
{
    TDVDialog::InitForm();
    TRegIniFile R(TRegistryRoot::User);
    const bool IsRemembered = !SettingsName.isEmpty() && R.OpenKeyReadOnly(SettingsKey(SettingsName));
    QWidget* First = nullptr;
    for (size_t At = 0; At < FInputs.size(); ++At) {
        TReportInputControl& Input = *FInputs[At];
        if (IsRemembered && (FWasConfirmed || !InputParams[At].Forgotten))
            Input.Restore(R);
        Input.Begin(*this);
        for (const TLayoutRow& Row : Input.Rows)
            for (const TLayoutCell& Cell : Row)
                if (QWidget* Control = Cell.Widget()) {
                    if (!First && Control->isEnabled())
                        First = Input.Main && Input.Main->isEnabled() ? Input.Main : Control;
                    if (QLabel* Label = LabelOf(*Control); Label && InputParams[At].Required)
                        Label->setStyleSheet("color: red");
                }
    }
    JoinInputs();
    GetForm()->findChild<QScrollArea*>()->updateGeometry();
    GetForm()->resize(GetForm()->sizeHint());
    if (First)
        First->setFocus();
}

// Disables inputs that mean nothing while a check box is ticked, or while it isn't.
void TRptCommonParamDialog::JoinInputs()
{
    const auto Join = [Form = GetForm()](const QString& BoxName, bool UsedWhen, const QStringList& Names) {
        const auto* Box = Form->findChild<QCheckBox*>(BoxName);
        if (!Box)
            return;
        const auto Follow = [=](bool Ticked) {
            for (const QString& Name : Names)
                for (QWidget* Control : Form->findChildren<QWidget*>(Name)) {
                    Control->setEnabled(Ticked == UsedWhen);
                    LabelOf(*Control)->setEnabled(Ticked == UsedWhen);
                    if (auto* Combo = qobject_cast<TDVObjectComboBox*>(Control); Combo && Ticked != UsedWhen)
                        Combo->SetKeyValue(All);
                }
        };
        QObject::connect(Box, &QCheckBox::toggled, Form, Follow);
        Follow(Box->isChecked());
    };
    Join("chbxShowNormalPromotions", true, {"dpStartDate", "dpEndDate", "tpStartHour", "tpEndHour"});
    Join("chbxUseFixedBonusAmountNZOK", false, {"cbProducer", "cbSupplier"});
}

TReportChoices TRptCommonParamDialog::Entered() const
{
    TReportChoices Choices = *this;
    for (const auto& Input : FInputs)
        Input->Read(Choices);
    return Choices;
}

void TRptCommonParamDialog::CheckForm()
{
    for (QWidget* Control : GetForm()->findChildren<QWidget*>())
        if (auto* Field = dynamic_cast<TLookupField*>(Control))
            Field->RefuseUnfound(); // a mistyped code shall not print all
    const TReportChoices Choices = Entered();
    for (size_t At = 0; At < FInputs.size(); ++At) {
        const TReportInputParam& Param = InputParams[At];
        const TReportInputControl& Input = *FInputs[At];
        const bool IsPeriod = Param.InputType <= riWholeHalfMonth;
        const bool IsNeeded = Param.Required || IsPeriod;
        QString Refusal;
        if (Param.Validator ? !Param.Validator(Choices) : IsNeeded && !Input.IsAnswered())
            Refusal = Param.Refusal;
        else if (IsPeriod && Choices.Until() <= Choices.From())
            Refusal = "Крайната дата е по-ранна от началната!";
        else if (Param.InputType == riNZOKCodeRange &&
                 Choices.StartArticle.NZOKCode > Choices.EndArticle.NZOKCode)
            Refusal = "Кодът на първото лекарство е след кода на последното!";
        if (Refusal.isEmpty())
            continue;
        if (QWidget* Left = GetForm()->focusWidget(); Left && Input.Main) {
            Left->clearFocus(); // or it would not be entered anew, with all selected
            Input.Main->setFocus(Qt::TabFocusReason);
        }
        throw EError(Refusal);
    }
}

void TRptCommonParamDialog::ApplyForm()
{
    TDVDialog::ApplyForm();
    static_cast<TReportChoices&>(*this) = Entered();
    Period = PeriodInWords(*this);
    Filters = DescribeFilters();

    Remember([this] {
        TRegIniFile R(TRegistryRoot::User);
        if (!SettingsName.isEmpty() && R.OpenKey(SettingsKey(SettingsName), true))
            R.Together([&] {
                for (const auto& Input : FInputs)
                    Input->Store(R);
            });
    });
    FWasConfirmed = true;
}

QString TRptCommonParamDialog::DescribeFilters() const
{
    QStringList Chosen;
    for (const auto& Input : FInputs)
        Chosen += Input->Chosen();
    Chosen.removeAll(QString());
    return Chosen.join("; ");
}
