using System.Diagnostics.CodeAnalysis;
using KalnCore;

namespace KalnMeta;

public enum AvatarUnlockType { Locked = 0, Unlocked = 1, ComingSoon = 2 }

public enum ChangePlayerNameResult { OK = 0, LengthOutOfRange = 1 }

/// <summary>A feature that a power level opens.</summary>
public readonly record struct PowerLevelAdditionalInfo(string IconId, string LocalizationKey);

/// <summary>Name, profile and power level of the player. A power level is reached by the power of the heroes, then claimed.</summary>
public interface IPlayerProgression
{
    Level GetPowerLevel();
    Level GetClaimedPowerLevel();
    Level GetMaxPowerLevel();

    /// <summary>Returns the power of all heroes together.</summary>
    int GetCurrentPowerScore();

    /// <returns>-1 if there is no such level.</returns>
    int GetPowerNeededToReachLevel(Level level);
    int GetPowerNeededToReachCurrentLevel();
    int GetPowerNeededToReachCurrentClaimedLevel();
    int GetPowerNeededToReachNextLevel();
    int GetPowerNeededToReachNextClaimableLevel();

    /// <summary>Has to be called after every change that can raise the power.</summary>
    void UpdatePowerLevelLocally();
    bool HasUnclaimedPowerLevelUp();
    List<LootReward> ClaimPowerLevelUp();
    List<Loot> GetRewardsWhenReachingPowerLevel(Level level);
    List<PowerLevelAdditionalInfo>? GetIconAndLocalizationOfAdditionalInfoOfPowerLevel(Level level);
    string? GetTutorialIdOfPowerLevel(Level level);
    int GetMaxStamina();
    int GetMaxStamina(Level level);

    string? GetName();
    ChangePlayerNameResult ChangeName(string? name);
    void SetDefaultPlayerNameIfNeeded();
    DateTime? GetCreatedAt();
    bool IsBetaPlayer();

    AvatarData GetSelectedAvatar();
    AvatarConfigDto? GetAvatarConfig(string avatarId);
    AvatarConfigDto? GetAvatarConfigByUnit(string unitId);
    List<AvatarConfigDto> GetAllAvatars();
    AvatarUnlockType IsAvatarUnlocked(string avatarId);
    void ChangeAvatar(AvatarData avatar);
    void UnlockPlayerAvatarLocally(string avatarId);
    List<string> GetUnlockedAvatarFrames();
    bool IsFrameUnlocked(string frameId);
    void UnlockPlayerAvatarFrameLocally(string frameId);
    void TryMarkAvatarDataAsSeen(string type, string id);
    void TryMarkAvatarsAsSeen();
    void TryMarkAvatarFramesAsSeen(List<string> allFrames);

    (AvatarData Avatar, string? ThemeId, string? OrnamentId) GetSelectedPlayerProfile();
    void ChangePlayerProfile(string themeId, string ornamentId);
    List<string> GetUnlockedPlayerProfileThemes();
    List<string> GetUnlockedPlayerProfileOrnaments();
    bool IsPlayerProfileAssetUnlocked(PlayerProfileAssetType type, string? assetId);
    void UnlockPlayerProfileThemeLocally(string themeId);
    void UnlockPlayerProfileOrnamentLocally(string ornamentId);
    void CHEAT_UnlockProfileAsset(PlayerProfileAssetType type, string id);
    List<PlayerProfileAssetConfigDto> GetPlayerProfileAssetConfigs();
    PlayerProfileAssetConfigDto? GetPlayerProfileAssetConfig(PlayerProfileAssetType type, string id);
    (string? NameTerm, string? UnlockInfoTerm) GetPlayerProfileAssetTerms(PlayerProfileAssetType type, string id);
    void TryMarkPlayerProfileAssetAsSeen(PlayerProfileAssetType type, string id);
    void TryMarkPlayerProfileAssetsAsSeen(PlayerProfileAssetType type);

    /// <summary>For developers. Gives the player every item, upgrade and book.</summary>
    /// <param name="onDone">Called at the end, with the error or null.</param>
    void CheatFillInventory(Action<Error?>? onDone);

    bool ShowNextTimedReminderIfNecessary(DateTime currentTime, [NotNullWhen(true)] out ITimedReminderModel? model);
}

public interface ITimedReminderModel
{
    Timestamp<Milliseconds, Server> GetEndDate();
    IReadOnlyList<string> GetViewCommandsConfigIds();
}
