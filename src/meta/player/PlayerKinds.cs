/*
 * Names the choices that profile assets, tutorial characters and avatar rewards can have, as plain
 * values without logic.
 */
using KalnCore;
using Newtonsoft.Json;

namespace KalnMeta;

/// <summary>
/// PlayerProgression passes these names on when it marks an asset as seen, so renaming a member
/// changes the marks.
/// </summary>
public enum PlayerProfileAssetType { Theme = 0, Ornament = 1 }

[JsonConverter(typeof(DefaultEnumJsonParser), PlayerProfileAssetExtraDataType.None)]
public enum PlayerProfileAssetExtraDataType { None = 0, Default = 1, FactionUnlock = 2, CampaignChest = 3 }

public enum TutorialCharacterPosition { TopLeft = 0, TopRight = 1, BottomLeft = 2, BottomRight = 3, Fullscreen = 4 }

public enum TutorialCharacterViewingDirection { Regular = 0, Inversed = 1 }

public enum TutorialSpeechBubbleStyle { Regular = 0, Angry = 1, Intercom = 2, Introscreen = 3 }

public enum AvatarRewardSourceStatus { Past = 0, Current = 1, Future = 2 }
