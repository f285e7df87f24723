/*
 * Holds the saved account and the chosen and unlocked parts of its profile. PlayerProgressionData
 * implements the interface that the game rules work with and passes profile questions on to its
 * PlayerProfile. The state is filled from a server state by SyncFromPlayerState, set back by
 * Reset, or brought from older fields into the profile by MigrateIfNeeded. The setters change only
 * the objects in memory, so the caller has to save afterwards. Lists of unlocked parts and marks
 * hold each entry once when they are changed through the methods here.
 */
using KalnCore;

namespace KalnMeta;

/// <summary>The chosen parts of the player's profile, and those that can be chosen.</summary>
public class PlayerProfile
{
    /// <summary>
    /// The default ornament is an entry of its own in the unlocked list, which is how
    /// PlayerProgression recognizes a player who has no other yet.
    /// </summary>
    public const string DEFAULT_THEME = "intro1", DEFAULT_ORNAMENT = "none";

    public AvatarData Avatar;
    public string? Theme;
    public string? Ornament;
    public List<string> UnlockedAvatars = [];
    public List<string> UnlockedAvatarFrames = [];
    public List<string> UnlockedThemes = [];
    public List<string> UnlockedOrnaments = [];

    public static PlayerProfile Default()
    {
        PlayerProfile profile = new();
        profile.Reset();
        return profile;
    }

    /// <summary>
    /// Also sets up a new profile, through Default. The lists are emptied and refilled in place, so
    /// whoever holds one sees the change.
    /// </summary>
    public void Reset()
    {
        (Avatar, Theme, Ornament) = (AvatarData.CreateDefault(), DEFAULT_THEME, DEFAULT_ORNAMENT);
        // Stays empty, as it has no default entry, unlike the three lists below.
        UnlockedAvatars.Clear();
        Refill(UnlockedAvatarFrames, [AvatarData.DEFAULT_FRAME]);
        Refill(UnlockedThemes, [DEFAULT_THEME]);
        Refill(UnlockedOrnaments, [DEFAULT_ORNAMENT]);
    }

    /// <summary>
    /// Takes over the server's profile. A missing avatar keeps the current one, while theme and
    /// ornament are replaced even by null; MigrateIfNeeded turns empty ones into the defaults.
    /// </summary>
    public void SyncFromPlayerState(PlayerProfileDto profile)
    {
        Avatar = profile.avatar ?? Avatar;
        (Theme, Ornament) = (profile.theme, profile.ornament);
        // A list that the server leaves out ends up empty here and does not keep its old entries.
        Refill(UnlockedAvatars, profile.unlockedAvatars);
        Refill(UnlockedAvatarFrames, profile.unlockedAvatarFrames);
        Refill(UnlockedThemes, profile.unlockedThemes);
        Refill(UnlockedOrnaments, profile.unlockedOrnaments);
    }

    /// <summary>Fills a list with each entry once.</summary>
    internal static void Refill(List<string> list, List<string>? entries)
    {
        // The entries have to come from another list, as this one is emptied before they are read.
        // For example, [a, b, a] becomes [a, b], and null gives an empty list.
        list.Clear();
        if (entries != null) list.AddRange(entries.Distinct());
    }
}

/// <summary>The account: name, power levels, profile, and the marks for everything that the player has seen.</summary>
public interface IPlayerProgressionData
{
    string? GetName();
    void SetName(string? name);

    /// <summary>Returns the level that the power of the heroes has reached.</summary>
    Level GetRealPowerLevel();
    void SetRealPowerLevel(Level level);

    /// <summary>Returns the claimed level, at least 1.</summary>
    Level GetClaimedPowerLevel();
    void SetClaimedPowerLevel(Level level);
    DateTime? GetCreatedAt();
    /// <summary>
    /// Returns null if no showing was recorded; otherwise the latest showing is the last entry.
    /// </summary>
    List<Timestamp<Milliseconds, Server>>? GetTimestampsOfReminder(string reminderId);
    void SetTimestampOfReminder(Timestamp<Milliseconds, Server> time, string reminderId);
    void SetAvatarUnlocked(string avatarId, bool unlocked);
    void SetAvatarFrameUnlocked(string frameId, bool unlocked);
    void SetPlayerProfileThemeUnlocked(string themeId, bool unlocked);
    void SetPlayerProfileOrnamentUnlocked(string ornamentId, bool unlocked);
    bool IsUnlockableAvatarUnlocked(string avatarId);
    bool IsFrameUnlocked(string frameId);
    bool IsPlayerProfileThemeUnlocked(string themeId);
    bool IsPlayerProfileOrnamentUnlocked(string ornamentId);
    List<string> GetUnlockedAvatarFrames();
    List<string> GetUnlockedThemes();
    List<string> GetUnlockedOrnaments();
    void SetAvatar(AvatarData avatar);

    /// <summary>Returns the avatar. Empty parts are replaced by the defaults, which are saved.</summary>
    AvatarData GetSelectedAvatar();
    void SetProfile(string? themeId, string? ornamentId);
    string? GetSelectedProfileTheme();
    string? GetSelectedProfileOrnament();
    bool GetIsBeta();
    string? GetLanguageCode();
    void SetLanguageCode(string? languageCode);
    /// <summary>
    /// Keys are compared as whole strings, so a mark is found only under exactly the key it was set
    /// with.
    /// </summary>
    bool HasSeen(string key);
    void MarkAsSeen(string key);

    /// <summary>Resets the account, except for name, age, reminders and the account's marks.</summary>
    void Reset();
    void SyncFromPlayerState(PlayerDto player);
    void MigrateIfNeeded();
}

public class PlayerProgressionData : IPlayerProgressionData, ISavedRecord, IMigratable
{
    public string? name;
    public Level powerLevel;
    /// <summary>The highest level whose rewards were claimed.</summary>
    public Level claimedPowerLevel;
    /// <summary>
    /// Reset and SyncFromPlayerState fill this object in place and do not replace it.
    /// </summary>
    public PlayerProfile profile = PlayerProfile.Default();
    public List<string> seen = [];
    public bool hasClaimedRateUsReward;
    public DateTime? createdAt;
    /// <summary>The times at which each reminder was shown.</summary>
    public Dictionary<string, List<Timestamp<Milliseconds, Server>>>? reminderTimestamps = [];
    public string? languageCode;
    public bool beta;
    public bool resetted;

    // Older states have these fields instead of the profile.
    public string? avatar;
    public string? frameId;
    public List<string>? unlockedAvatars;
    public List<string>? unlockedAvatarFrames;

    public string? GetName() => name;
    public void SetName(string? name) => this.name = name;
    public Level GetRealPowerLevel() => powerLevel;
    public void SetRealPowerLevel(Level level) => powerLevel = level;

    public Level GetClaimedPowerLevel()
    {
        // Reading repairs the record: a locked level is replaced by 1 and stays so. Claiming
        // counts up from this value.
        if (claimedPowerLevel.IsLocked) claimedPowerLevel = new(1);
        return claimedPowerLevel;
    }

    public void SetClaimedPowerLevel(Level level) => claimedPowerLevel = level;
    public DateTime? GetCreatedAt() => createdAt;
    /// <summary>
    /// Null covers both a missing dictionary and an unknown reminder, and callers take it as never
    /// shown.
    /// </summary>
    public List<Timestamp<Milliseconds, Server>>? GetTimestampsOfReminder(string reminderId) => reminderTimestamps?.GetValueOrDefault(reminderId);

    public void SetTimestampOfReminder(Timestamp<Milliseconds, Server> time, string reminderId)
    {
        // SyncFromPlayerState can leave the dictionary null, so it is created when needed.
        reminderTimestamps ??= [];
        if (!reminderTimestamps.TryGetValue(reminderId, out var times)) reminderTimestamps[reminderId] = times = [];
        // Has to be added at the end, because the waiting time of a reminder is measured from the
        // last entry.
        times.Add(time);
    }

    /// <summary>
    /// The flag decides between adding and removing, and repeating a call changes nothing.
    /// </summary>
    public void SetAvatarUnlocked(string avatarId, bool unlocked) => Set(profile.UnlockedAvatars, avatarId, unlocked);
    public void SetAvatarFrameUnlocked(string frameId, bool unlocked) => Set(profile.UnlockedAvatarFrames, frameId, unlocked);
    public void SetPlayerProfileThemeUnlocked(string themeId, bool unlocked) => Set(profile.UnlockedThemes, themeId, unlocked);
    public void SetPlayerProfileOrnamentUnlocked(string ornamentId, bool unlocked) => Set(profile.UnlockedOrnaments, ornamentId, unlocked);
    public bool IsUnlockableAvatarUnlocked(string avatarId) => profile.UnlockedAvatars.Contains(avatarId);
    public bool IsFrameUnlocked(string frameId) => profile.UnlockedAvatarFrames.Contains(frameId);
    public bool IsPlayerProfileThemeUnlocked(string themeId) => profile.UnlockedThemes.Contains(themeId);
    public bool IsPlayerProfileOrnamentUnlocked(string ornamentId) => profile.UnlockedOrnaments.Contains(ornamentId);
    /// <summary>
    /// The three getters from here on return the lists themselves and not copies, so a caller sees
    /// later unlocks and must not change the lists.
    /// </summary>
    public List<string> GetUnlockedAvatarFrames() => profile.UnlockedAvatarFrames;
    public List<string> GetUnlockedThemes() => profile.UnlockedThemes;
    public List<string> GetUnlockedOrnaments() => profile.UnlockedOrnaments;
    public void SetAvatar(AvatarData avatar) => profile.Avatar = avatar;

    /// <summary>
    /// Assigns and returns in one expression, so the profile and the caller get the same completed
    /// avatar.
    /// </summary>
    public AvatarData GetSelectedAvatar() => profile.Avatar = AvatarData.CreateOrDefault(profile.Avatar.AvatarId, profile.Avatar.FrameId);
    public void SetProfile(string? themeId, string? ornamentId) => (profile.Theme, profile.Ornament) = (themeId, ornamentId);
    public string? GetSelectedProfileTheme() => profile.Theme;
    public string? GetSelectedProfileOrnament() => profile.Ornament;
    public bool GetIsBeta() => beta;
    public string? GetLanguageCode() => languageCode;
    public void SetLanguageCode(string? languageCode) => this.languageCode = languageCode;
    public bool HasSeen(string key) => seen.Contains(key);
    /// <summary>
    /// Marks are only added here; they go away when Reset empties the list or a server state
    /// replaces it.
    /// </summary>
    public void MarkAsSeen(string key) => Set(seen, key, true);

    /// <summary>
    /// Name, creation time, reminder times and the beta and resetted flags are left as they are.
    /// The older fields are emptied too, as MigrateIfNeeded would otherwise put the old avatar over
    /// the defaults.
    /// </summary>
    public void Reset()
    {
        powerLevel = claimedPowerLevel = new(1);
        seen.Clear();
        (hasClaimedRateUsReward, languageCode) = (false, null);
        (avatar, frameId, unlockedAvatars, unlockedAvatarFrames) = (null, null, null, null);
        profile.Reset();
    }

    public void SyncFromPlayerState(PlayerDto player)
    {
        (name, powerLevel, claimedPowerLevel) = (player.name, player.powerLevel, player.claimedPowerLevel);
        // An empty list stands in for a missing one, so HasSeen and Reset need no null check.
        seen = player.seen ?? [];
        hasClaimedRateUsReward = player.hasClaimedRateUsReward;
        // A time below 1 stands for an unknown one, so 0 becomes null and not a date in 1970.
        createdAt = player.createdAt < 1 ? null : player.createdAt.ToDateTimeUtcFromUnixMs();
        (languageCode, reminderTimestamps, beta, resetted) = (player.languageCode, player.reminderTimestamps, player.beta, player.resetted);
        // Without a profile in the server state, the current one stays.
        if (player.profile != null) profile.SyncFromPlayerState(player.profile);
    }

    /// <summary>
    /// Everything needed is in the record itself, so the arguments are not used.
    /// </summary>
    void IMigratable.Migrate(UserProgressionData player, GameConfigDto gameConfig) => MigrateIfNeeded();

    /// <summary>
    /// Moves the older fields into the profile and empties each one it has moved, so a second run
    /// does not overwrite later choices.
    /// </summary>
    public void MigrateIfNeeded()
    {
        // The right side is read in full before anything is assigned, so the old value reaches the
        // profile before its field becomes null.
        if (!string.IsNullOrEmpty(frameId)) (profile.Avatar.FrameId, frameId) = (frameId, null);
        if (!string.IsNullOrEmpty(avatar)) (profile.Avatar.AvatarId, avatar) = (avatar, null);
        // An older list replaces the profile's list and is not merged with it. One that is missing
        // or empty leaves the profile's entries, including defaults, alone.
        if (unlockedAvatars?.Count > 0)
        {
            PlayerProfile.Refill(profile.UnlockedAvatars, unlockedAvatars);
            unlockedAvatars = null;
        }
        if (unlockedAvatarFrames?.Count > 0)
        {
            PlayerProfile.Refill(profile.UnlockedAvatarFrames, unlockedAvatarFrames);
            unlockedAvatarFrames = null;
        }
        // Runs for every state and not only for older ones, so theme and ornament are never empty
        // after this method.
        if (string.IsNullOrEmpty(profile.Theme)) profile.Theme = PlayerProfile.DEFAULT_THEME;
        if (string.IsNullOrEmpty(profile.Ornament)) profile.Ornament = PlayerProfile.DEFAULT_ORNAMENT;
    }

    /// <summary>
    /// Keeps each entry once: adding a present entry or removing a missing one has no effect.
    /// </summary>
    private static void Set(List<string> list, string entry, bool isIn)
    {
        if (!isIn) list.Remove(entry);
        else if (!list.Contains(entry)) list.Add(entry);
    }
}
