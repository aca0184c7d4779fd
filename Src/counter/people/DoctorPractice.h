#pragma once

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/nomenclatures/doctors/Doctor.h"

// The kind of a doctor's practice stands in the characters 5 to 7 of its number. The fund pays only for kinds
// that it lists.

inline QString KindOfPractice(const TDoctor& Doctor)
{
    return Doctor.PracticeNo().mid(4, 3);
}

// A new pharmacy may have no such list yet: then any kind may be one.
inline bool IsListedKindOfPractice(const QString& Kind)
{
    return QueryHasRows("SELECT 1 FROM DOCTOR_PRACTICE WHERE IS_ACTIVE = 'T' AND NUMBER = :KIND",
                        {{"KIND", Kind}}) ||
           !QueryHasRows("SELECT FIRST 1 1 FROM DOCTOR_PRACTICE");
}

inline constexpr char UnlistedPracticeQuestion[] = // %s is the kind
    "Грешен номер на лекарска практика!\r\n"
    "Въведеният от вас номер на лекарска практика съдържа на позиции 5,6 и 7 цифрите \"%s\", "
    "които не съществуват като валидна лекарска практика според последната актуализация от "
    "НЗОК. Рецептата може да бъде сторнирана от вашия РЗОК.\r\n\r\n"
    "Желаете ли да останете в рецептата?";
