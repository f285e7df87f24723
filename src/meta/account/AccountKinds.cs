/*
 * Lists the fixed values used for terms of service, news, promotion codes, referrals and
 * platforms. Each member has an explicit number, so reordering the lines changes no value.
 */
using KalnCore;
using Newtonsoft.Json;

namespace KalnMeta;

public enum TermsOfServiceType { RegularTermsOfService = 0, KoreanTermsOfService = 1, KoreanPrivacyPolicy = 2 }

public enum RtbfState { REQUESTED = 0, SHOW_CONFIRMATION = 1, DELETION_CONFIRMED = 2 }

public enum HeadlineCategory { BuiltIn = 0, Community = 1 }

public enum HeadlineType { news = 0, actionable = 1, doduvAdo = 2 }

public enum NewsfeedType { Production = 0, Preview = 1 }

/// <summary>
/// Error is handed to the converter as its argument. Success is the zero member, so an unset field
/// of this type reads as Success.
/// </summary>
[JsonConverter(typeof(DefaultEnumJsonParser), Error)]
public enum RedeemPromoCodeResult
{
    Success = 0,
    Error = 1,
    AlreadyUsed = 2,
    OutOfTimeFrame = 3,
    Missing = 4,
    MaxFailsReached = 5,
    PowerLevelTooLow = 6,
    PowerLevelTooHigh = 7,
    NotLongTimePlayer = 8,
    NotReturningPlayer = 9,
}

public enum ReferralCodeStatus { Ok = 0, TooShort = 1, TooLong = 2, Own = 3 }

public enum Platform { IOS = 0, GOOGLE = 1, EDITOR = 2, DESKTOP = 3 }

public enum ReferralSubmitAllowed
{
    Yes = 0,
    Yes_Cheated = 1,
    No_GameCenter = 2,
    No_GooglePlay = 3,
    No_AlreadyRegistered = 4,
    No_NotUnlocked = 5,
    No_VellId = 6,
}
