#pragma once

#include "Library/messages/BusyForm.h"

// Says in large letters what the program is busy with, for as long as it lives:
//
//     TProgressMessage Progress("Изпращане на рецептата...");
//     Progress.SetDetail("Опит 2 от 3");
class TProgressMessage : public TBusyForm {
    Q_OBJECT

public:
    explicit TProgressMessage(const QString& Message, int Picture = 0, const QString& Detail = {});

    void SetDetail(const QString& Detail);

protected:
    void paintEvent(QPaintEvent*) override;

private:
    QLabel* FDetail;
    int FPicture;
};
