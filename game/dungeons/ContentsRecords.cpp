/*
 * Registers the managers of the stage, tower and abyss records.
 */
#include "dungeons/ContentsRecords.h"

SERVER_TABLE(ContentsStageInfoManager)
SERVER_TABLE(ContentsTowerInfoManager)
SERVER_TABLE(ContentsAbyssInfoManager)
