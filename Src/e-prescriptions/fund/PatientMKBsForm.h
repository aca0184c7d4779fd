#pragma once

#include "Platform/data/MemTable.h"
#include "Src/e-prescriptions/messages/NHISMessages.h"
#include "Src/shared-ui/lists/GridForm.h"

// The diagnoses that are certified in a patient's booklet.
class TPatientMKBsForm : public TGridForm {
    Q_OBJECT
    CONTROL(TGrid, dgrMkbsData,
            {
                {"MKB", "МКБ", 12, Aligned(Qt::AlignCenter)},
                {"VALID_FROM", "Валидно от", 16, Aligned(Qt::AlignCenter), SortedBy("SENT_FROM")},
                {"VALID_TO", "Валидно до", 16, Aligned(Qt::AlignCenter), SortedBy("SENT_TO")},
                {"SERIAL_NO", "Рец. книжка", 18, Aligned(Qt::AlignCenter)},
            });
    ACTION(acClose, "&Затвори", "Esc");

public:
    TPatientMKBsForm(const QString& PatientName, const QList<TCertifiedDiagnosis>& Diagnoses);

protected:
    void PrintRows() override;

private:
    void acCloseExecute() { CloseWith(mrOk); }

    // Days are searched and filtered as they are read, and sorted as they were sent.
    TMemTable FRows{{{"MKB"}, {"VALID_FROM"}, {"VALID_TO"}, {"SERIAL_NO"}, {"SENT_FROM"}, {"SENT_TO"}}};
};

inline void ShowPatientMKBs(const QString& PatientName, const QList<TCertifiedDiagnosis>& Diagnoses)
{
    TPatientMKBsForm(PatientName, Diagnoses).ShowModal();
}
