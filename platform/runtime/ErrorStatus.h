#pragma once

#include <cstdint>

// The host's status codes. A status is a plain 32-bit number; 0 means success.
//
// This table defines the number and the name of each status. The constants below and `quarnErrorStatusText` are
// generated from it.
// clang-format off
#define QUARN_STATUS_TABLE(entry)                                                                                     \
    entry(0, eOk) entry(1, eNotImplementedYet) entry(2, eNotApplicable) entry(3, eInvalidInput)                       \
    entry(6, eOutOfMemory) entry(11, eNullHandle) entry(15, eNullObjectPointer) entry(16, eNullObjectId)              \
    entry(18, eContainerNotEmpty) entry(20, eNullEntityPointer) entry(21, eIllegalEntityType)                         \
    entry(22, eKeyNotFound) entry(23, eDuplicateKey) entry(26, eAlreadyInDb) entry(33, eInvalidKey)                   \
    entry(34, eWrongObjectType) entry(36, eObjectToBeDeleted) entry(41, eEndOfFile) entry(46, eNotThatKindOfClass)    \
    entry(52, eBadDxfSequence) entry(74, eFileInternalErr) entry(76, eFileNotFound) entry(80, eWasErased)             \
    entry(81, ePermanentlyErased) entry(83, eWasOpenForWrite) entry(84, eWasOpenForUndo) entry(120, eFixedAllErrors)  \
    entry(122, eLeftErrorsUnfixed) entry(123, eUnrecoverableErrors) entry(124, eNoDatabase)                           \
    entry(128, eRecordNotInTable) entry(141, eNotInPaperspace) entry(159, eCannotExplodeEntity)                       \
    entry(192, eInvalidFix) entry(250, eNoActiveTransactions) entry(253, eInProcessOfCommitting)                      \
    entry(260, eAlreadyInGroup) entry(261, eNotInGroup) entry(301, eMakeMeProxy) entry(303, eNotAllowedForThisProxy)  \
    entry(330, eNoDocument) entry(335, eInvalidContext) entry(337, eCreateFailed) entry(340, eSetFailed)              \
    entry(342, eDelDoesNotExist) entry(356, eCopyFailed) entry(392, eObjectIsReferenced) entry(431, eNotHandled)      \
    entry(9001, eHeldForRead) entry(9002, eBusyNotifying) entry(9003, eLayerLocked) entry(9004, eFileNotWritten)      \
    entry(9005, eOtherFileFormat)                                                                                     \
    entry(1000001, eUnknownFailure)                                                                                   \
    entry(1000002, eInvalidArgument) entry(1000003, eRequiresDatabase) entry(1000004, eNullAttributeBin)              \
    entry(1000005, eFailedToCreateCoordSysObject) entry(1001001, eFullPathNotParsed) entry(1001002, eNoMatchingKey)   \
    entry(1001003, eWrongDatatype) entry(1002001, eNoAssociatedProject) entry(1003000, eNoSolutionFound)              \
    entry(1003001, eInvalidObject) entry(1003002, eInexactResult) entry(0xFFFFFFFF, eLastCode)
// clang-format on

namespace Quarn {

using ErrorStatus = std::uint32_t;

#define QUARN_STATUS_CONSTANT(number, name) inline constexpr ErrorStatus name = number;
QUARN_STATUS_TABLE(QUARN_STATUS_CONSTANT)
#undef QUARN_STATUS_CONSTANT

}  // namespace Quarn

class CString;

// Returns the name of a status, or its decimal number if it isn't in the table.
CString quarnErrorStatusText(Quarn::ErrorStatus status);
