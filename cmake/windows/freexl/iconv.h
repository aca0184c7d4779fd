// For freexl on Windows: only what it calls.
#pragma once
#include <stddef.h>
#include <stdio.h>

typedef unsigned* iconv_t; // a code page of Windows

iconv_t iconv_open(const char* To, const char* From);
size_t iconv(iconv_t CodePage, char** From, size_t* Left, char** To, size_t* Room);
int iconv_close(iconv_t CodePage);

FILE* OpenByUtf8Name(const char* Name, const char* Mode);
#define fopen OpenByUtf8Name
