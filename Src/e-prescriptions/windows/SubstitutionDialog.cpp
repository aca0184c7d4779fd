#include "Src/e-prescriptions/windows/SubstitutionDialog.h"

#include "Library/dialogs/DVDialog.h"
#include "Src/core/Messages.h"
#include "Src/nomenclatures/articles/ArticleIdentity.h"

#include <QFontMetrics>

namespace {

const QStringList SubstitutionTypes{"G", "T"};
constexpr int NoSubstitution = -1;

class TNHISSubstitutionInfoDialog : public TDVDialog {
public:
    PARAMETER(int, Medication, "Замества:", NoSubstitution, {{"(не е заместване)", NoSubstitution}});
    PARAMETER(int, Type, "Вид:", 0, {{"Генерично", 0}, {"Терапевтично", 1}});
    PARAMETER(QString, Reason, "Причина:");

    using TDVDialog::TDVDialog;

private:
    void CheckForm() override
    {
        if (Medication.Entered() != NoSubstitution && Reason.Entered().trimmed().isEmpty()) {
            Reason.Control()->setFocus();
            throw EError("Въведете причина за заместването.");
        }
    }
};

} // namespace

bool ExecuteNHISSubstitutionDialog(const TNHISPrescription& Prescription, int ArticleID,
                                   const QStringList& Served, std::optional<TNHISSubstitution>& Substitution)
{
    TNHISSubstitutionInfoDialog Dialog("Заместване с " + FormatArticleIdentity(ArticleID));
    Dialog.DlgWidth = QFontMetrics(QFont()).horizontalAdvance('0') * 80;
    QStringList Offered;
    std::optional<int> Proposed;
    for (const TNHISMedication& Each : Prescription.Medications) {
        if (!Each.IsSubstitutionAllowed || Each.Remaining <= 0 || Each.ArticleID == ArticleID ||
            Offered.contains(Each.SequenceID))
            continue;
        Dialog.Medication.Items.push_back({Each.SequenceID + ". " + Each.Name, int(Offered.size())});
        if (!Proposed && Each.IsSelected && !Served.contains(Each.SequenceID))
            Proposed = int(Offered.size());
        Offered += Each.SequenceID;
    }
    if (Offered.isEmpty()) {
        ShowInfo("В е-рецептата няма лекарство, което може да бъде заместено с тази стока.");
        return false;
    }

    Dialog.Medication = Substitution ? int(Offered.indexOf(Substitution->SequenceID)) : Proposed.value_or(0);
    if (Substitution) {
        Dialog.Type = std::max(0, int(SubstitutionTypes.indexOf(Substitution->Type)));
        Dialog.Reason = Substitution->Reason;
    }
    if (!Dialog.Execute())
        return false;
    Substitution.reset();
    if (Dialog.Medication != NoSubstitution)
        Substitution = {Offered[Dialog.Medication], SubstitutionTypes[Dialog.Type],
                        TrimTruncate(Dialog.Reason, 2000)};
    return true;
}
