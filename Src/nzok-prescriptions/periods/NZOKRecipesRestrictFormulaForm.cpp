#include "Src/nzok-prescriptions/periods/NZOKRecipesRestrictFormulaForm.h"

#include "Platform/values/Errors.h"
#include "Src/core/ProgramClock.h"
#include "Src/settings/AppGeneralOptions.h"

#include <QGridLayout>
#include <QGroupBox>
#include <QRegularExpressionValidator>

#include <cmath>

namespace {

QLabel* Paragraph(const QString& Text)
{
    auto* Label = new QLabel(Text);
    Label->setWordWrap(true);
    Label->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Preferred);
    Label->setMinimumWidth(110 * Label->fontMetrics().averageCharWidth());
    return Label;
}

QWidget* Legend()
{
    const std::pair<const char*, const char*> Terms[] = {
        {"МБОРП", "Максимален брой на обслужени рецепти за отчетен период от аптека"},
        {"БМФ",
         "Сбор от магистър-фармацевтите работещи в аптеката (съгл. чл. 11, ал. 1 от договора и приложения № 2 "
         "и 4 към \"Условия и ред за сключване на индивидуални договори за отпускане и заплащане на "
         "лекарствени продукти по чл. 262, ал. 5, т. 1 от ЗЛПХМ, на медицински изделия и на диетични храни "
         "за специални медицински цели\"), умножени съответно по техния коефициент;"},
        {"РВ", "Работното време на маг.-фарм. работещ в аптеката"},
        {"РД", "Работни дни на аптеката за периода"},
        {"БОПП", "Брой на обслужени протоколи за отчетен период от аптека"},
        {"СПОРОП", "Средна продължителност на обработване на рецепта и отпускане на продуктите по нея"},
        {"СПОП", "Средна продължителност на обработване на протокол"}};
    QString Rows;
    for (const auto& [Term, Meaning] : Terms)
        Rows += QString("<tr><td>%1&nbsp;</td><td>-&nbsp;</td><td>%2</td></tr>").arg(Term, Meaning);
    QLabel* Legend = Paragraph("Където:<table>" + Rows + "</table>");
    Legend->setTextFormat(Qt::RichText);
    return Legend;
}

} // namespace

TNZOKRecipesRestrictFormulaForm::TNZOKRecipesRestrictFormulaForm(QWidget* Owner)
    : TTVNForm("Формула за ограничаване на максималния брой рецепти", Owner)
{
    const std::pair<const char*, const char*> Captions[] = {
        {"Магистър-фармацевти, работещи на 8 часов работен ден  (участват в сумата с коефициент 1):", "бр."},
        {"Магистър-фармацевти, който е ръководител на аптеката и е лицето по чл. 222, ал. 1 от ЗЛПХМ, съответно - "
         "член на управителен орган на лицето по чл. 222, ал. 1 от ЗЛПХМ (участват в сумата с коефициент 1,5):",
         "бр."},
        {"Магистър-фармацевти, работещи на 4 часов работен ден в аптеката ( участват в сумата с коефициент 0,5):",
         "бр."},
        {"Работно време на магистър-фармацевт, работещ в аптеката", "ч."},
        {"Работни дни на аптеката за един период", ""},
        {"Средна продължителност на обработване на рецепта и отпускане на продуктите по нея", "мин."},
        {"Средна продължителност на обработване на протокол", "мин."}};
    const int Letter = fontMetrics().averageCharWidth();
    auto* Figures = new QGroupBox("Настройки");
    auto* Grid = new QGridLayout(Figures);
    Grid->setColumnStretch(0, 1);
    for (int Row = 0; const auto& [Edit, Setting] : FFigures) {
        Edit->setValidator(new QRegularExpressionValidator(QRegularExpression("\\d{0,3}"), Edit));
        Edit->setText(QString::number(std::lrint(GeneralOptions->property(Setting).toDouble())));
        Edit->setAlignment(Qt::AlignRight);
        Edit->setFixedWidth(8 * Letter);
        Grid->addWidget(Paragraph(Captions[Row].first), Row, 0);
        Grid->addWidget(Edit, Row, 1);
        Grid->addWidget(new QLabel(Captions[Row].second), Row, 2);
        ++Row;
    }
    EnableFixedFigures(false);
    lblMBORP->setNum(GeneralOptions->GetNZOKRecipesLeft(N18Now()));

    Lay({{Paragraph("За определяне максималния брой на рецептите, които аптеката може да обработи и въведе "
                    "информацията по ал. 1 в рамките на един отчетен период се прилага следната формула:")},
         {Formula()},
         {Legend()},
         {Figures},
         {acOk, acCancel}});
    FormStore.StoredProps = sfpLeft | sfpTop;
    layout()->setSizeConstraint(QLayout::SetFixedSize);
}

QWidget* TNZOKRecipesRestrictFormulaForm::Formula()
{
    auto* Whole = new QWidget;
    QFont Bold = Whole->font();
    Bold.setBold(true);
    Whole->setFont(Bold);
    auto* Grid = new QGridLayout(Whole);
    Grid->setVerticalSpacing(0);
    int Column = 0;
    const auto Term = [&](QWidget* Shown) { Grid->addWidget(Shown, 0, ++Column, 3, 1); };
    const auto Fraction = [&](const QString& Above, const QString& Below) {
        auto* Bar = new QFrame;
        Bar->setFrameStyle(QFrame::HLine | QFrame::Plain);
        Grid->addWidget(new QLabel(Above), 0, ++Column, Qt::AlignCenter);
        Grid->addWidget(Bar, 1, Column);
        Grid->addWidget(new QLabel(Below), 2, Column, Qt::AlignCenter);
    };
    Term(new QLabel("МБОРП ="));
    Fraction("БМФ * 60РВ * РД", "СПОРОП");
    Term(new QLabel("−"));
    Fraction("БОПП * СПОП", "СПОРОП");
    Term(new QLabel("="));
    Term(lblMBORP);
    Grid->setColumnStretch(0, 1);
    Grid->setColumnStretch(Column + 1, 1);
    return Whole;
}

void TNZOKRecipesRestrictFormulaForm::EnableFixedFigures(bool Enabled)
{
    for (QLineEdit* Edit : {edWorkDays, edRecipeTime, edProtocolTime})
        Edit->setEnabled(Enabled);
}

void TNZOKRecipesRestrictFormulaForm::acOkExecute()
{
    const auto Refuse = [](QLineEdit* Edit, const QString& Why) {
        Edit->setFocus();
        throw EError(Why);
    };
    for (const auto& [Edit, Setting] : FFigures)
        if (Edit->text().isEmpty())
            Refuse(Edit, "Въведете цяло число във всяко от полетата.");
    if (edRecipeTime->text().toInt() == 0)
        Refuse(edRecipeTime, "СПОРОП не може да е 0!");

    for (const auto& [Edit, Setting] : FFigures)
        GeneralOptions->setProperty(Setting, Edit->text().toInt());
    CloseWith(mrOk);
}
