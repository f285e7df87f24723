/*
 * Runs the rules for the player's account: power levels and their rewards, name, avatar, profile
 * and timed reminders. The state lives in IPlayerProgressionData and the rules come from the
 * configuration, which UpdateConfig can replace. A typical change compares with the current value,
 * writes the data, saves, and then calls the server; methods ending in "Locally" leave out a
 * server call of their own, apart from the first ornament, which is also chosen. Init has to run
 * before anything that needs the units, such as the power score. From then on, each new unit can
 * also unlock parts of the profile.
 */
using System.Diagnostics.CodeAnalysis;
using KalnCore;

namespace KalnMeta;

/// <summary>Changes the saved account at once and tells the server. The power level may be ahead of the server's, which then corrects it.</summary>
public class PlayerProgression(
    IPlayerProgressionData playerProgressionData, PlayerConfigDto playerConfig, List<AvatarConfigDto>? avatarsConfig, MetaServices services,
    ILootProgression lootProgression, IFeatureUnlocker featureUnlocker, Dictionary<string, TimedReminderDto>? timedRemindersConfig,
    ViewConfigsDto? viewConfigDto) : IPlayerProgression
{
    /// <summary>The lengths of a name, without spaces around it.</summary>
    public const int MIN_NAME_LENGTH = 3, MAX_NAME_LENGTH = 15;
    /// <summary>
    /// The conditions of an avatar: it comes with owning the unit named in its value, or it has to
    /// be unlocked as a reward.
    /// </summary>
    public const string CONDITION_HAS_UNIT = "hasUnit", CONDITION_REWARDED = "rewarded";

    /// <summary>
    /// Methods have to read these four fields and not the constructor parameters, which keep the
    /// first configuration after UpdateConfig.
    /// </summary>
    private PlayerConfigDto _playerConfig = playerConfig;
    private List<AvatarConfigDto>? _avatarsConfig = avatarsConfig;
    private Dictionary<string, TimedReminderDto>? _timedRemindersConfig = timedRemindersConfig;
    private ViewConfigsDto? _viewConfigDto = viewConfigDto;
    /// <summary>
    /// Null until Init, so the power score and the avatars that depend on a unit cannot be asked
    /// for earlier.
    /// </summary>
    private IUnitProgression _unitProgression = null!;

    private Func<List<Reward>> _findInventoryGoods = null!;

    /// <summary>Has to be called once the units exist.</summary>
    /// <param name="findInventoryGoods">Returns the rewards that fill an inventory, for developers.</param>
    public void Init(IUnitProgression unitProgression, Func<List<Reward>> findInventoryGoods)
    {
        (_unitProgression, _findInventoryGoods) = (unitProgression, findInventoryGoods);
        // A second Init with the same units would subscribe twice, and each new unit would then be
        // handled twice.
        unitProgression.OnNewUnitAdded += OnNewUnitAdded;
    }

    /// <summary>
    /// Replaces all four parts together. Levels, avatars, assets and reminders are looked up again
    /// on each call, so the new values count from the next call on.
    /// </summary>
    public void UpdateConfig(
        PlayerConfigDto playerConfig, List<AvatarConfigDto>? avatarsConfig, Dictionary<string, TimedReminderDto>? timedRemindersConfig,
        ViewConfigsDto? viewConfigDto) =>
        (_playerConfig, _avatarsConfig, _timedRemindersConfig, _viewConfigDto) = (playerConfig, avatarsConfig, timedRemindersConfig, viewConfigDto);

    /// <summary>
    /// Gives the goods on this device only and saves once after the last one. The callback runs
    /// before the method returns, with null for no error.
    /// </summary>
    public void CheatFillInventory(Action<Error?>? onDone)
    {
        foreach (Reward reward in _findInventoryGoods()) lootProgression.ProcessRewardLocally(reward, LootSource.Inbox);
        Save();
        onDone?.Invoke(null);
    }

    // Power

    public Level GetPowerLevel() => playerProgressionData.GetRealPowerLevel();
    /// <summary>
    /// Trails the real level until the player claims the rewards of each level in between.
    /// </summary>
    public Level GetClaimedPowerLevel() => playerProgressionData.GetClaimedPowerLevel();
    /// <summary>
    /// Levels count from 1 and have one entry each, so the number of entries is also the highest
    /// level.
    /// </summary>
    public Level GetMaxPowerLevel() => new(_playerConfig.powerLevelsConfig.Count);
    public int GetCurrentPowerScore() => _unitProgression.GetAccumulatedPowerOfAllPlayerUnits();
    /// <summary>
    /// Returns -1 for a level beyond the configured ones. Callers have to check for that before
    /// they compare it with a score.
    /// </summary>
    public int GetPowerNeededToReachLevel(Level level) => GetPowerLevelConfig(level)?.power ?? -1;
    public int GetPowerNeededToReachCurrentLevel() => GetPowerNeededToReachLevel(GetPowerLevel());
    public int GetPowerNeededToReachCurrentClaimedLevel() => GetPowerNeededToReachLevel(GetClaimedPowerLevel());
    /// <summary>
    /// Gives -1 at the highest level, as there is no entry after it.
    /// </summary>
    public int GetPowerNeededToReachNextLevel() => GetPowerNeededToReachLevel(GetPowerLevel() + 1);
    public int GetPowerNeededToReachNextClaimableLevel() => GetPowerNeededToReachLevel(GetClaimedPowerLevel() + 1);

    /// <summary>Raises the power level to that of the heroes, one level at a time.</summary>
    public void UpdatePowerLevelLocally()
    {
        Breadcrumb("Update power level");
        Level level = GetPowerLevel();
        // The test for the highest level has to come first. There the next level needs -1, which
        // any score of 0 or more reaches, so the level would rise past the configuration.
        if (level >= GetMaxPowerLevel() || GetCurrentPowerScore() < GetPowerNeededToReachNextLevel()) return;
        // One call raises the level by one at most: at level 4 with enough power for level 6, this
        // call gives 5 and the next one 6.
        playerProgressionData.SetRealPowerLevel(level + 1);
        Save();
    }

    /// <summary>
    /// Levels are claimed in order, without gaps. With 3 claimed and 5 reached, the unlocker is
    /// asked about 4, and about 5 only after 4 was claimed.
    /// </summary>
    public bool HasUnclaimedPowerLevelUp() => GetClaimedPowerLevel() < GetPowerLevel() && featureUnlocker.CanClaimPowerLevelUp(GetClaimedPowerLevel() + 1);

    /// <summary>
    /// Claims the next level only and returns its rewards, or an empty list if nothing can be
    /// claimed. A player who is several levels behind needs one call for each.
    /// </summary>
    public List<LootReward> ClaimPowerLevelUp()
    {
        if (!HasUnclaimedPowerLevelUp()) return [];
        Breadcrumb("Claim power level up");
        // Kept in a variable because SetClaimedPowerLevel moves the claimed level on. Rewards,
        // quests, server data and tracking all have to speak of the same level.
        Level next = GetClaimedPowerLevel() + 1;
        Breadcrumb("Claim power level up: {0}, totalPlayerPower: {1}, neededPower: {2}", next, GetCurrentPowerScore(), GetPowerNeededToReachLevel(next));
        return services.Claim(
            random =>
            {
                // The loot has to be drawn from the generator that is passed in, as the matching
                // seed is what the server gets with the claim.
                LootResult loot = lootProgression.ProcessRewardsLocally(random, GetRewardsWhenReachingPowerLevel(next), null, null, LootSource.Chest, null);
                services.Quests.ClaimedPowerLevelChanged(next);
                return loot;
            },
            (_, seed) =>
            {
                services.Server.ClaimPowerLevelUp(
                    seed, services.QuestChanges.ClaimQuestChanges(), new SendPlayerPowerConcern(LoggerErrorReporter.Instance(services.Logger), this, fillAtOnce: true));
                // From here on GetMaxStamina uses the new level, as it follows the claimed level
                // and not the reached one.
                playerProgressionData.SetClaimedPowerLevel(next);
                services.Tracking.PlayerLevelUp(next.GetValue());
                // Gives the reached level another chance to catch up, since each update adds only
                // one level.
                UpdatePowerLevelLocally();
            }).Rewards;
    }

    /// <summary>
    /// A level without an entry or without rewards gives an empty list.
    /// </summary>
    public List<Loot> GetRewardsWhenReachingPowerLevel(Level level) => ToLoot(GetPowerLevelConfig(level)?.rewards);

    /// <summary>
    /// Pairs icons and texts by position, so icons [a, b] and texts [x, y] give (a, x) and (b, y).
    /// If either list is missing or their lengths differ, the result is null, as the pairs would
    /// not be certain.
    /// </summary>
    public List<PowerLevelAdditionalInfo>? GetIconAndLocalizationOfAdditionalInfoOfPowerLevel(Level level) =>
        GetPowerLevelConfig(level) is { icons: { } icons, locaKeys: { } locaKeys } && icons.Count == locaKeys.Count
            ? [.. icons.Zip(locaKeys, (icon, locaKey) => new PowerLevelAdditionalInfo(icon, locaKey))]
            : null;

    /// <summary>
    /// Level 1 gives an empty string without a look at its entry. From level 2 on, null means that
    /// the level has no entry or its entry names no tutorial.
    /// </summary>
    public string? GetTutorialIdOfPowerLevel(Level level) => level < new Level(2) ? "" : GetPowerLevelConfig(level)?.tutorialId;
    /// <summary>
    /// Uses the claimed level, so reaching a level does not raise the stamina until its rewards are
    /// claimed.
    /// </summary>
    public int GetMaxStamina() => GetMaxStamina(GetClaimedPowerLevel());
    /// <summary>
    /// Throws for a level beyond the configuration, where the power methods return -1, because no
    /// number could stand for a missing maximum.
    /// </summary>
    public int GetMaxStamina(Level level) => GetPowerLevelConfig(level)?.maxStamina ?? throw new ArgumentOutOfRangeException(nameof(level), $"There is no power level {level}");

    // Name

    public string? GetName() => playerProgressionData.GetName();
    public DateTime? GetCreatedAt() => playerProgressionData.GetCreatedAt();
    public bool IsBetaPlayer() => playerProgressionData.GetIsBeta();

    /// <summary>
    /// Trims the name before all checks and stores the trimmed form. " Al " becomes "Al" with 2
    /// characters and is refused, while " Ben " is stored as "Ben".
    /// </summary>
    public ChangePlayerNameResult ChangeName(string? name)
    {
        name = name?.Trim() ?? "";
        // An unchanged name is fine, but needs no save and no call. The length test keeps an empty
        // name from passing as unchanged while the account has none yet.
        if (name.Length > 0 && name == GetName()) return ChangePlayerNameResult.OK;
        if (name.Length is < MIN_NAME_LENGTH or > MAX_NAME_LENGTH) return ChangePlayerNameResult.LengthOutOfRange;
        Breadcrumb("Change name: {0}", name);
        playerProgressionData.SetName(name);
        Save();
        services.Server.ChangePlayerName(name);
        return ChangePlayerNameResult.OK;
    }

    /// <summary>
    /// Does nothing once a name exists, so it can be called repeatedly.
    /// </summary>
    public void SetDefaultPlayerNameIfNeeded()
    {
        if (!string.IsNullOrEmpty(GetName())) return;
        Breadcrumb("Set default player name");
        services.Random.Initialize();
        // Goes through ChangeName, so the name is also saved and sent. "Player" and a number in
        // this range, such as Player4821 with 10 characters, fit the allowed length.
        ChangeName($"Player{services.Random.Next(1000, 10000)}");
    }

    // Avatar and frame

    public AvatarData GetSelectedAvatar() => playerProgressionData.GetSelectedAvatar();
    /// <summary>
    /// Searches hidden avatars too, unlike GetAllAvatars, so an avatar whose reveal time has not
    /// come can still be looked up by its id.
    /// </summary>
    public AvatarConfigDto? GetAvatarConfig(string avatarId) => _avatarsConfig?.Find(avatar => avatar.avatarId == avatarId);
    /// <summary>
    /// Only avatars that come with a unit are compared, as the value of other conditions need not
    /// be a unit. The first match wins.
    /// </summary>
    public AvatarConfigDto? GetAvatarConfigByUnit(string unitId) =>
        _avatarsConfig?.Find(avatar => avatar.condition == CONDITION_HAS_UNIT && avatar.value == unitId);
    public List<AvatarConfigDto> GetAllAvatars() => _avatarsConfig?.FindAll(avatar => IsRevealed(avatar.revealTimestamp)) ?? [];

    /// <summary>
    /// Works out the state on each call. Avatars of units follow the units and are not stored,
    /// rewarded ones are looked up in the saved list, and an unknown id or condition counts as
    /// locked.
    /// </summary>
    public AvatarUnlockType IsAvatarUnlocked(string avatarId)
    {
        AvatarConfigDto? avatar = GetAvatarConfig(avatarId);
        // Comes before the unlock test, so a unit that is still to come is told apart from one
        // that is merely locked.
        if (avatar?.condition == CONDITION_HAS_UNIT && _unitProgression.GetLockedType(avatar.value!) == UnitLockedType.ComingSoon) return AvatarUnlockType.ComingSoon;
        bool isUnlocked = avatar?.condition switch
        {
            CONDITION_HAS_UNIT => _unitProgression.HasUnitUnlocked(avatar.value!),
            CONDITION_REWARDED => playerProgressionData.IsUnlockableAvatarUnlocked(avatarId),
            _ => false,
        };
        return isUnlocked ? AvatarUnlockType.Unlocked : AvatarUnlockType.Locked;
    }

    public void ChangeAvatar(AvatarData avatar)
    {
        // GetSelectedAvatar has already filled empty parts with defaults, so choosing those
        // defaults counts as no change.
        if (avatar == GetSelectedAvatar()) return;
        Breadcrumb("Change avatar: {0}", avatar);
        playerProgressionData.SetAvatar(avatar);
        Save();
        services.Server.ChangePlayerAvatar(avatar);
    }

    /// <summary>
    /// Only matters for avatars with the condition "rewarded", as IsAvatarUnlocked does not read
    /// the saved list for others.
    /// </summary>
    public void UnlockPlayerAvatarLocally(string avatarId)
    {
        playerProgressionData.SetAvatarUnlocked(avatarId, true);
        Save();
    }

    public List<string> GetUnlockedAvatarFrames() => playerProgressionData.GetUnlockedAvatarFrames();
    public bool IsFrameUnlocked(string frameId) => playerProgressionData.IsFrameUnlocked(frameId);

    public void UnlockPlayerAvatarFrameLocally(string frameId)
    {
        playerProgressionData.SetAvatarFrameUnlocked(frameId, true);
        Save();
    }

    /// <summary>
    /// Marks an avatar or a frame only if the player has it, so a locked one stays unmarked until
    /// it is unlocked. An unknown type marks nothing.
    /// </summary>
    public void TryMarkAvatarDataAsSeen(string type, string id)
    {
        bool isUnlocked = type switch
        {
            AvatarData.AVATAR_SEEN_KEY => IsAvatarUnlocked(id) == AvatarUnlockType.Unlocked,
            AvatarData.FRAME_SEEN_KEY => IsFrameUnlocked(id),
            _ => false,
        };
        if (isUnlocked) featureUnlocker.TryMark(Seen.PlayerProfile, [type, id]);
    }

    public void TryMarkAvatarsAsSeen()
    {
        foreach (AvatarConfigDto avatar in GetAllAvatars()) TryMarkAvatarDataAsSeen(AvatarData.AVATAR_SEEN_KEY, avatar.avatarId);
    }

    /// <summary>
    /// The list may hold locked frames, as each one is checked before it is marked.
    /// </summary>
    public void TryMarkAvatarFramesAsSeen(List<string> allFrames)
    {
        foreach (string frame in allFrames) TryMarkAvatarDataAsSeen(AvatarData.FRAME_SEEN_KEY, frame);
    }

    // Theme and ornament

    public (AvatarData Avatar, string? ThemeId, string? OrnamentId) GetSelectedPlayerProfile() =>
        (GetSelectedAvatar(), playerProgressionData.GetSelectedProfileTheme(), playerProgressionData.GetSelectedProfileOrnament());

    /// <summary>
    /// Theme and ornament are stored and sent as a pair, so a caller that changes one has to pass
    /// the current value of the other.
    /// </summary>
    public void ChangePlayerProfile(string themeId, string ornamentId)
    {
        if (playerProgressionData.GetSelectedProfileTheme() == themeId && playerProgressionData.GetSelectedProfileOrnament() == ornamentId) return;
        Breadcrumb("Change profile: {0}, {1}", themeId, ornamentId);
        playerProgressionData.SetProfile(themeId, ornamentId);
        Save();
        services.Server.ChangePlayerProfile(themeId, ornamentId);
    }

    public List<string> GetUnlockedPlayerProfileThemes() => playerProgressionData.GetUnlockedThemes();
    public List<string> GetUnlockedPlayerProfileOrnaments() => playerProgressionData.GetUnlockedOrnaments();

    /// <summary>Whether the player has a part of the profile. An empty id stands for no part, which can always be chosen.</summary>
    public bool IsPlayerProfileAssetUnlocked(PlayerProfileAssetType type, string? assetId)
    {
        if (string.IsNullOrEmpty(assetId)) return true;
        switch (type)
        {
            case PlayerProfileAssetType.Theme: return playerProgressionData.IsPlayerProfileThemeUnlocked(assetId);
            case PlayerProfileAssetType.Ornament: return playerProgressionData.IsPlayerProfileOrnamentUnlocked(assetId);
            default:
                // A type without a case of its own counts as locked and is logged, so a new type
                // needs a case here.
                services.Logger.LogError("{0} not configured in IsPlayerProfileAssetUnlocked(). Please add!", type);
                return false;
        }
    }

    public void UnlockPlayerProfileThemeLocally(string themeId)
    {
        Breadcrumb("Unlock player profile theme locally: {0}", themeId);
        playerProgressionData.SetPlayerProfileThemeUnlocked(themeId, true);
        Save();
    }

    /// <summary>Unlocks an ornament. The first one is chosen at once.</summary>
    public void UnlockPlayerProfileOrnamentLocally(string ornamentId)
    {
        // This test has to run before the ornament is added, as it needs a list with nothing but
        // the default. With "none" chosen and only "none" unlocked, unlocking "a" also chooses
        // "a"; unlocking "b" after that leaves "a" in place.
        if (playerProgressionData.GetSelectedProfileOrnament() == PlayerProfile.DEFAULT_ORNAMENT && GetUnlockedPlayerProfileOrnaments() is [PlayerProfile.DEFAULT_ORNAMENT])
        {
            // Passes the current theme along, so only the ornament changes. This choice is saved
            // and sent to the server by itself, while the unlock below is only saved.
            ChangePlayerProfile(playerProgressionData.GetSelectedProfileTheme()!, ornamentId);
        }
        Breadcrumb("Unlock player profile ornament locally: {0}", ornamentId);
        playerProgressionData.SetPlayerProfileOrnamentUnlocked(ornamentId, true);
        Save();
    }

    public void CHEAT_UnlockProfileAsset(PlayerProfileAssetType type, string id)
    {
        if (type == PlayerProfileAssetType.Theme) UnlockPlayerProfileThemeLocally(id);
        else UnlockPlayerProfileOrnamentLocally(id);
    }

    /// <summary>
    /// Leaves out assets whose reveal time has not come. The lookups below search this list, so
    /// such an asset is as good as missing for them.
    /// </summary>
    public List<PlayerProfileAssetConfigDto> GetPlayerProfileAssetConfigs() => _playerConfig.playerProfileAssets?.FindAll(asset => IsRevealed(asset.revealTimestamp)) ?? [];
    public PlayerProfileAssetConfigDto? GetPlayerProfileAssetConfig(PlayerProfileAssetType type, string id) =>
        GetPlayerProfileAssetConfigs().Find(asset => asset.type == type && asset.id == id);
    /// <summary>
    /// An unknown or hidden asset gives two empty strings, whereas null means that the asset exists
    /// without that text.
    /// </summary>
    public (string? NameTerm, string? UnlockInfoTerm) GetPlayerProfileAssetTerms(PlayerProfileAssetType type, string id) =>
        GetPlayerProfileAssetConfig(type, id) is { } asset ? (asset.locaName, asset.locaUnlockInfo) : ("", "");

    public void TryMarkPlayerProfileAssetAsSeen(PlayerProfileAssetType type, string id)
    {
        if (IsPlayerProfileAssetUnlocked(type, id)) featureUnlocker.TryMark(Seen.PlayerProfile, [$"{type}", id]);
    }

    public void TryMarkPlayerProfileAssetsAsSeen(PlayerProfileAssetType type)
    {
        List<string> unlocked = type switch
        {
            PlayerProfileAssetType.Theme => GetUnlockedPlayerProfileThemes(),
            PlayerProfileAssetType.Ornament => GetUnlockedPlayerProfileOrnaments(),
            _ => [],
        };
        // For themes and ornaments this walks the list that the data returns, so nothing in the
        // loop may unlock assets.
        foreach (string id in unlocked) TryMarkPlayerProfileAssetAsSeen(type, id);
    }

    // Reminders

    public bool ShowNextTimedReminderIfNecessary(DateTime currentTime, [NotNullWhen(true)] out ITimedReminderModel? model)
    {
        model = null;
        // Takes the first reminder that may be shown and stops there, so one call yields one
        // reminder at most. A missing configuration counts as an empty one.
        foreach (var (id, reminder) in _timedRemindersConfig ?? [])
        {
            if (!ShouldShowTimedReminder(id, currentTime)) continue;
            model = new TimedReminderModel(id, reminder);
            services.Logger.AddBreadcrumb(LogTopic.TimedReminders, "Save shown timed reminder for {0}", id);
            Timestamp<Milliseconds, Server> time = currentTime.ToMillisecondTimestamp<Server>();
            // Recorded before the model is returned, so the next call already counts this showing
            // towards the limit and the waiting time.
            playerProgressionData.SetTimestampOfReminder(time, id);
            Save();
            services.Server.AddTimedReminderTimestamp(id, time);
            return true;
        }
        return false;
    }

    /// <summary>
    /// Checks configuration, dates, number of showings, waiting time and view lock in turn, and
    /// stops at the first that fails. It records no showing itself;
    /// ShowNextTimedReminderIfNecessary does that.
    /// </summary>
    public bool ShouldShowTimedReminder(string reminderId, DateTime currentTime)
    {
        if (_timedRemindersConfig?.GetValueOrDefault(reminderId) is not { } reminder) return Skip("Can't find config for timed reminder {0}");
        // Both ends belong to the period, so a reminder can be shown exactly at its start and at
        // its end.
        if (currentTime < reminder.startDate.ToDateTime() || currentTime > reminder.endDate.ToDateTime()) return false;
        if (playerProgressionData.GetTimestampsOfReminder(reminderId) is { } shown)
        {
            string times = string.Join(", ", shown);
            // With a maximum of 3, the third recorded showing is the last.
            if (shown.Count >= reminder.maxOccurencesToShow) return Skip("Timed reminder was shown too often already {0}: {1}", times);
            // New times are added at the end, so the last entry is the latest showing. With 2 days
            // to wait, 47 hours (about 1.96 days) are too few and 48 are enough.
            if (shown.Count > 0 && (currentTime - shown[^1].ToDateTime()).TotalDays < reminder.reminderFrequencyInDays)
            {
                return Skip("Timed reminder can only be shown again after a certain time: {0}, {1}", times);
            }
        }
        // Only a lock that is named and also configured can hold the reminder back.
        if (!string.IsNullOrEmpty(reminder.viewLockId) && _viewConfigDto?.viewLockConfigs?.GetValueOrDefault(reminder.viewLockId) is { } viewLock
            && !featureUnlocker.IsClientLockUnlocked(viewLock)) return false;
        services.Logger.AddBreadcrumb(LogTopic.TimedReminders, "Try showing timed reminder for {0}: {1}", reminderId, reminder);
        return true;

        // Logs why a reminder is left out and returns false, so that a check can do both in one
        // statement.
        bool Skip(string reason, string? times = null)
        {
            services.Logger.AddBreadcrumb(LogTopic.TimedReminders, reason, reminderId, times);
            return false;
        }
    }

    /// <summary>Unlocks the parts of the profile that belong to the faction of a new hero. The server does the same by itself.</summary>
    private void OnNewUnitAdded(string unitId)
    {
        // A unit without properties or a faction unlocks nothing.
        if (_unitProgression.GetPropertiesForUnit(unitId)?.FactionId is not { } faction) return;
        foreach (PlayerProfileAssetConfigDto asset in GetPlayerProfileAssetConfigs())
        {
            if (asset.extraData is not { type: PlayerProfileAssetExtraDataType.FactionUnlock } extra || extra.factionId != faction) continue;
            // Skips what the player already has, so later units of the faction do not give the
            // rewards again. With a target of 3, an asset waits until three units of the faction
            // are unlocked.
            if (IsPlayerProfileAssetUnlocked(asset.type, asset.id) || _unitProgression.GetUnlockedUnitsWithFaction(faction).Count < extra.target) continue;
            // These rewards have random numbers of their own, as the hero may come from a draw that is not finished.
            RandomGenerator ownRandom = new();
            ownRandom.Initialize();
            // The asset is given through its configured rewards and not unlocked by its id here.
            lootProgression.ProcessRewardsLocally(ownRandom, ToLoot(asset.rewards), null, null, LootSource.Chest, null);
        }
    }

    /// <summary>
    /// Level 1 is entry 0. Levels below 1 also read entry 0, and a level beyond the last entry
    /// gives null.
    /// </summary>
    private PowerLevelConfigDto? GetPowerLevelConfig(Level level) => _playerConfig.powerLevelsConfig?.ElementAtOrDefault(Math.Max(0, level.GetValue() - 1));
    private static List<Loot> ToLoot(List<string>? rewards) => rewards?.ConvertAll(reward => new Loot(LootSource.Chest, reward)) ?? [];
    /// <summary>
    /// No timestamp means visible from the start. Otherwise server time has to be past it, so the
    /// device's clock does not decide.
    /// </summary>
    private bool IsRevealed(long? revealTimestamp) =>
        revealTimestamp == null || services.Time.GetServerTimeUtcAsDateTime() > revealTimestamp.Value.ToDateTimeUtcFromUnixMs();
    private void Breadcrumb(string format, params object?[] arguments) => services.Logger.AddBreadcrumb(LogTopic.Player, format, arguments);
    private void Save() => services.Save.Save(UserProgressionSaveType.All);
}
