// The little of iconv that freexl needs on Windows: it turns a whole text of a code page, or UTF-16, into UTF-8. And it
// opens files by names that the system's code page may lack.
#include "iconv.h"

#include <errno.h>
#include <stdlib.h>
#include <string.h>
#include <windows.h>

enum { UTF16 = 1200, MacRoman = 10000 };

iconv_t iconv_open(const char* To, const char* From)
{
    iconv_t CodePage = malloc(sizeof *CodePage);
    *CodePage = strcmp(From, "UTF-16LE") == 0    ? UTF16
                : strcmp(From, "MacRoman") == 0  ? MacRoman
                : strncmp(From, "CP", 2) == 0    ? atoi(From + 2)
                                                 : CP_UTF8; // as ASCII is
    return CodePage;
}

size_t iconv(iconv_t CodePage, char** From, size_t* Left, char** To, size_t* Room)
{
    wchar_t* Own = NULL;
    const wchar_t* Text = (const wchar_t*)*From;
    int Length = (int)(*Left / sizeof(wchar_t));
    if (*CodePage != UTF16) {
        Text = Own = malloc((*Left + 1) * sizeof(wchar_t));
        Length = MultiByteToWideChar(*CodePage, 0, *From, (int)*Left, Own, (int)*Left);
    }
    const int Written = Length ? WideCharToMultiByte(CP_UTF8, 0, Text, Length, *To, (int)*Room, NULL, NULL) : 0;
    free(Own);
    if (!Written && *Left) {
        errno = EILSEQ;
        return (size_t)-1;
    }
    *From += *Left;
    *Left = 0;
    *To += Written;
    *Room -= Written;
    return 0;
}

int iconv_close(iconv_t CodePage)
{
    free(CodePage);
    return 0;
}

FILE* OpenByUtf8Name(const char* Name, const char* Mode)
{
    wchar_t WideName[32768], WideMode[8];
    if (!MultiByteToWideChar(CP_UTF8, 0, Name, -1, WideName, 32768) ||
        !MultiByteToWideChar(CP_UTF8, 0, Mode, -1, WideMode, 8))
        return NULL;
    return _wfopen(WideName, WideMode);
}
