/*
 * Checks the rules of PlayerProgression for names, power levels, avatars, parts of the profile and
 * timed reminders. The constructor builds a player for each case over a real
 * PlayerProgressionData, with fakes for units, loot, features, events, quests and time. A test
 * sets up the data or the answers of the fakes, calls _player, and then reads the state back or
 * looks through the calls that the fakes recorded. The last test leaves the player out and checks
 * how PlayerProgressionData takes over a state from the server.
 */
using KalnCore;

namespace KalnMeta.Tests;

public class PlayerProgressionTests
{
    /// <summary>
    /// The time source gives this moment on every call, so reminders are reckoned in days from it.
    /// </summary>
    private static readonly DateTime _now = new(2024, 5, 10, 0, 0, 0, DateTimeKind.Utc);

    private readonly PlayerProgressionData _data = new();
    private readonly Fake<IGameEventService> _events = Fake<IGameEventService>.New();
    private readonly Fake<IUnitProgression> _units = Fake<IUnitProgression>.New();
    private readonly Fake<ILootProgression> _loot = Fake<ILootProgression>.New();
    private readonly Fake<IFeatureUnlocker> _features = Fake<IFeatureUnlocker>.New();
    private readonly Fake<ITimeSource> _time = Fake<ITimeSource>.New().On(nameof(ITimeSource.GetServerTimeUtcAsDateTime), _ => _now);
    /// <summary>
    /// A real generator, because the claim test compares its seed with the one that is sent.
    /// </summary>
    private readonly RandomGenerator _random = new();
    /// <summary>
    /// Levels count from 1, so the entries stand for levels 1 to 3, reached at 0, 10 and 20 power.
    /// Only level 2 has rewards. The ornament belongs to the second hero of faction "f".
    /// </summary>
    private readonly PlayerConfigDto _config = new()
    {
        powerLevelsConfig = [new() { power = 0, maxStamina = 60 }, new() { power = 10, rewards = ["gold:5", "gems:1"] }, new() { power = 20 }],
        playerProfileAssets = [new() { id = "o1", type = PlayerProfileAssetType.Ornament, rewards = ["ornament"],
            extraData = new() { type = PlayerProfileAssetExtraDataType.FactionUnlock, factionId = "f", target = 2 } }],
    };
    private readonly List<AvatarConfigDto> _avatars =
    [
        new() { avatarId = "a", condition = "hasUnit", value = "hero" }, new() { avatarId = "b", condition = "rewarded" },
        new() { avatarId = "c", revealTimestamp = _now.ToMillisSince1970Long() },
    ];
    private readonly Dictionary<string, TimedReminderDto> _reminders = [];
    private readonly Fake<IQuestEventHandler> _quests = Fake<IQuestEventHandler>.New();
    private readonly PlayerProgression _player;

    public PlayerProgressionTests()
    {
        _data.Reset();
        // Tests add to _reminders and change _config after this point, so the player has to work
        // on these very objects.
        _player = new(
            _data, _config, _avatars, MetaServices.Quiet with { Server = _events.Object, Quests = _quests.Object, Random = _random, Time = _time.Object }, _loot.Object,
            _features.Object, _reminders, new());
        // The units are handed over only here, so this is where the player subscribes to
        // OnNewUnitAdded. The faction test needs that recorded call.
        _player.Init(_units.Object, () => []);
    }

    private List<string> Sent => _events.Calls.ConvertAll(call => call.Operation);

    /// <summary>
    /// Length counts after trimming: " ab " has two letters and fails, 15 letters pass, 16 fail. A
    /// null for sent means that the name stays "Sarma" and no event goes out, which includes "
    /// Sarma ", since trimmed it is the name the player already has.
    /// </summary>
    [Theory]
    [InlineData(" ab ", ChangePlayerNameResult.LengthOutOfRange, null)]
    [InlineData("", ChangePlayerNameResult.LengthOutOfRange, null)]
    [InlineData("abcdefghijklmno", ChangePlayerNameResult.OK, "abcdefghijklmno")]
    [InlineData("abcdefghijklmnop", ChangePlayerNameResult.LengthOutOfRange, null)]
    [InlineData(" Sarma ", ChangePlayerNameResult.OK, null)]
    public void NamesHaveThreeToFifteenLetters(string name, ChangePlayerNameResult result, string? sent)
    {
        _data.SetName("Sarma");
        // Tuples are evaluated from left to right, so GetName sees the result of ChangeName.
        Assert.Equal((result, sent ?? "Sarma"), (_player.ChangeName(name), _player.GetName()));
        Assert.Equal(sent == null ? [] : ["ChangePlayerName"], Sent);
    }

    [Fact]
    public void PowerLevelsAreReachedOneByOneAndClaimed()
    {
        // The lambda captures the variable, so each later assignment changes what the fake
        // answers.
        int power = 9;
        _units.On(nameof(IUnitProgression.GetAccumulatedPowerOfAllPlayerUnits), _ => power);
        _player.UpdatePowerLevelLocally();
        Assert.Equal(new Level(1), _player.GetPowerLevel());
        power = 10;
        // The power is there, but the level reached is still 1 until UpdatePowerLevelLocally runs,
        // so there is nothing to claim.
        Assert.Empty(_player.ClaimPowerLevelUp());
        _player.UpdatePowerLevelLocally();
        Assert.Equal(new Level(2), _player.GetPowerLevel());
        // Level 2 is reached now, but the claim also needs CanClaimPowerLevelUp to answer true.
        Assert.Empty(_player.ClaimPowerLevelUp());

        _features.On(nameof(IFeatureUnlocker.CanClaimPowerLevelUp), _ => true);
        power = 100;
        int? seed = null;
        _loot.On(nameof(ILootProgression.ProcessRewardsLocally), arguments =>
        {
            // Noted before the nested roll starts the generator anew. The event must carry this
            // seed, so ClaimPowerLevelUp has to read it before it has the rewards rolled.
            seed = _random.GetSeed();
            // A roll within the roll.
            _random.Initialize(1);
            return new LootResult { Rewards = ((List<Loot>)arguments[1]!).ConvertAll(loot => new LootReward()) };
        });
        Assert.Equal(2, _player.ClaimPowerLevelUp().Count);
        Assert.Equal(seed, _events.Calls.Single().Arguments[0]);
        // The power of 100 is enough for level 3, yet one claim moves one step: claimed goes from
        // 1 to 2 and reached from 2 to 3.
        Assert.Equal((new Level(2), new Level(3)), (_player.GetClaimedPowerLevel(), _player.GetPowerLevel()));
        _player.UpdatePowerLevelLocally();
        Assert.Equal(new Level(3), _player.GetPowerLevel());
        // The first round claims level 3, which has no rewards but is still sent. The second finds
        // nothing left, so two events remain in total.
        for (int i = 0; i < 2; i++) _player.ClaimPowerLevelUp();
        Assert.Equal((new Level(3), 2), (_player.GetClaimedPowerLevel(), _events.Calls.Count));
        Assert.Equal([new Level(2), new Level(3)], _quests.Calls.Where(call => call.Operation == nameof(IQuestEventHandler.ClaimedPowerLevelChanged)).Select(call => (Level)call.Arguments[0]!));
        // Minus one stands for a level beyond the last entry. The player is at level 3, so the
        // next level gives the same answer.
        Assert.Equal((10, -1), (_player.GetPowerNeededToReachLevel(new(2)), _player.GetPowerNeededToReachLevel(new(4))));
        Assert.Equal((20, -1), (_player.GetPowerNeededToReachCurrentLevel(), _player.GetPowerNeededToReachNextLevel()));
    }

    [Fact]
    public void AvatarsComeFromHeroesAndRewards()
    {
        // Avatar "c", which has no condition and is revealed exactly at _now, is not listed.
        Assert.Equal(["a", "b"], _player.GetAllAvatars().Select(avatar => avatar.avatarId));
        // An id that is not in the config is reported as locked and does not throw.
        Assert.Equal([AvatarUnlockType.Locked, AvatarUnlockType.Locked, AvatarUnlockType.Locked], Avatars());
        _units.On(nameof(IUnitProgression.HasUnitUnlocked), _ => true);
        _player.UnlockPlayerAvatarLocally("b");
        Assert.Equal([AvatarUnlockType.Unlocked, AvatarUnlockType.Unlocked, AvatarUnlockType.Locked], Avatars());
        // HasUnitUnlocked still answers true here, so ComingSoon takes precedence over owning the
        // hero.
        _units.On(nameof(IUnitProgression.GetLockedType), _ => UnitLockedType.ComingSoon);
        Assert.Equal(AvatarUnlockType.ComingSoon, Avatars()[0]);

        AvatarUnlockType[] Avatars() => [_player.IsAvatarUnlocked("a"), _player.IsAvatarUnlocked("b"), _player.IsAvatarUnlocked("none")];
    }

    [Fact]
    public void TheFirstOrnamentIsWornAtOnce()
    {
        _player.UnlockPlayerProfileOrnamentLocally("first");
        _player.UnlockPlayerProfileOrnamentLocally("second");
        Assert.Equal("first", _player.GetSelectedPlayerProfile().OrnamentId);
        _player.UnlockPlayerAvatarFrameLocally("frame");
        _player.UnlockPlayerProfileThemeLocally("theme");
        // Each id must count as unlocked for its own kind and for no other.
        foreach (string id in new[] { "second", "frame", "theme" })
            Assert.Equal((id == "second", id == "frame", id == "theme"),
                (_player.IsPlayerProfileAssetUnlocked(PlayerProfileAssetType.Ornament, id), _player.IsFrameUnlocked(id), _player.IsPlayerProfileAssetUnlocked(PlayerProfileAssetType.Theme, id)));
        // Only the first ornament changes what is worn. The second one, the frame and the theme
        // are unlocked without an event.
        Assert.Equal(["ChangePlayerProfile"], Sent);
    }

    /// <summary>The ornament is for two heroes of the faction.</summary>
    [Theory, InlineData("f", 1, 0), InlineData("f", 2, 1), InlineData("g", 2, 0)]
    public void HeroesOfAFactionBringPartsOfTheProfile(string faction, int heroes, int given)
    {
        // The handler is taken from the recorded subscription and run by hand with "hero". One
        // hero of "f" falls short of the target of 2, and two heroes of "g" match no asset, so
        // neither gives anything.
        _units.On(nameof(IUnitProgression.GetPropertiesForUnit), _ => new UnitProperties { FactionId = faction })
            .On(nameof(IUnitProgression.GetUnlockedUnitsWithFaction), _ => Enumerable.Repeat(Placeholder.Of<IUnitModel>(), heroes).ToList());
        ((Action<string>)_units.Calls.Single(call => call.Operation == "add_" + nameof(IUnitProgression.OnNewUnitAdded)).Arguments[0]!)("hero");
        Assert.Equal(Enumerable.Repeat("ornament", given), _loot.Calls.SelectMany(call => (List<Loot>)call.Arguments[1]!).Select(loot => loot.Table));
    }

    /// <summary>
    /// The reminder repeats every 2 days: 1.5 days are too few, exactly 2 suffice. A most of 0
    /// means that no limit is set. After 9 days a limit of 1 is already used up by the earlier
    /// showing, while a limit of 2 leaves one more.
    /// </summary>
    [Theory]
    [InlineData(null, 0, true)]
    [InlineData(1.5, 0, false)]
    [InlineData(2.0, 0, true)]
    [InlineData(9.0, 1, false)]
    [InlineData(9.0, 2, true)]
    public void RemindersComeAgainAfterTheirTime(double? shownDaysAgo, int most, bool isShown)
    {
        // The first two lie outside their dates, so only "now" can be the one that is shown.
        _reminders["over"] = new() { endDate = (_now - TimeSpan.FromDays(1)).ToMillisecondTimestamp<Server>() };
        _reminders["early"] = new() { startDate = (_now + TimeSpan.FromDays(1)).ToMillisecondTimestamp<Server>(), endDate = (_now + TimeSpan.FromDays(2)).ToMillisecondTimestamp<Server>() };
        _reminders["now"] = new() { endDate = (_now + TimeSpan.FromDays(1)).ToMillisecondTimestamp<Server>(), reminderFrequencyInDays = 2, maxOccurencesToShow = most == 0 ? null : most };
        if (shownDaysAgo is { } days) _data.SetTimestampOfReminder((_now - TimeSpan.FromDays(days)).ToMillisecondTimestamp<Server>(), "now");
        Assert.Equal(isShown, _player.ShowNextTimedReminderIfNecessary(_now, out _));
        Assert.Equal(isShown ? ["AddTimedReminderTimestamp"] : [], Sent);
        // If the first call showed the reminder, its new timestamp blocks it; if not, the same
        // reason still holds.
        Assert.False(_player.ShowNextTimedReminderIfNecessary(_now, out _));
    }

    [Fact]
    public void OnlyWhatChangesInTheProfileIsTold()
    {
        AvatarData avatar = new("a", "frame");
        // Each change is made twice and the repetition must stay silent. A new ornament alone,
        // with the same theme, is enough for another event.
        for (int i = 0; i < 2; i++) _player.ChangeAvatar(avatar);
        for (int i = 0; i < 2; i++) _player.ChangePlayerProfile("theme", "ornament");
        _player.ChangePlayerProfile("theme", "other");
        Assert.Equal((avatar, "theme", "other"), _player.GetSelectedPlayerProfile());
        Assert.Equal(["ChangePlayerAvatar", "ChangePlayerProfile", "ChangePlayerProfile"], Sent);
    }

    [Fact]
    public void WhoHasNoNameGetsOneOnce()
    {
        _player.SetDefaultPlayerNameIfNeeded();
        string name = _player.GetName()!;
        // The number runs from 1000 to 9999. It is random, so the test keeps the name to see that
        // the second call leaves it alone.
        Assert.Matches("^Player[1-9][0-9]{3}$", name);
        _player.SetDefaultPlayerNameIfNeeded();
        Assert.Equal((name, 1), (_player.GetName(), Sent.Count));
    }

    /// <summary>Room for energy comes with the level that was claimed. A dot on the profile goes when its owner has seen what is new.</summary>
    [Fact]
    public void WhatALevelAndAPrizeBringIsThereOnceItIsTaken()
    {
        // The entry at index 1 belongs to level 2. It is changed after the player was built, so
        // the limit must not be fixed at construction.
        _config.powerLevelsConfig![1].maxStamina = 70;
        _data.SetRealPowerLevel(new(2));
        Assert.Equal(60, _player.GetMaxStamina());
        _data.SetClaimedPowerLevel(new(2));
        Assert.Equal(70, _player.GetMaxStamina());

        _player.UnlockPlayerAvatarLocally("b");
        _player.UnlockPlayerAvatarFrameLocally("frame");
        _player.TryMarkAvatarsAsSeen();
        _player.TryMarkAvatarFramesAsSeen(["frame", "other"]);
        // The second element of the marked parts is the id. "other" is missing because it was
        // never unlocked, and so is "a", whose hero the player does not have.
        Assert.Equal(["b", "frame"], _features.Calls.Where(call => call.Operation == nameof(IFeatureUnlocker.TryMark)).Select(call => ((string[])call.Arguments[1]!)[1]));
    }

    [Fact]
    public void WhatTheServerKnowsOfThePlayerIsTakenOver()
    {
        _data.SyncFromPlayerState(new()
        {
            name = "Sarma", powerLevel = new(5), claimedPowerLevel = new(4), seen = ["door"], hasClaimedRateUsReward = true, createdAt = 5000,
            profile = new()
            {
                avatar = new() { AvatarId = "a", FrameId = "f" }, theme = "t", ornament = "o", unlockedAvatars = ["a", "b", "a"], unlockedAvatarFrames = ["f"], unlockedThemes = ["t"],
                unlockedOrnaments = ["o"],
            },
        });
        PlayerProfile profile = _data.profile;
        Assert.Equal(("Sarma", 5, 4, true, true), (_data.GetName(), _data.powerLevel.GetValue(), _data.claimedPowerLevel.GetValue(), _data.HasSeen("door"), _data.hasClaimedRateUsReward));
        Assert.Equal(("a", "f", "t", "o"), (profile.Avatar.AvatarId, profile.Avatar.FrameId, profile.Theme, profile.Ornament));
        // "a" comes twice from the server and is kept once.
        Assert.Equal(["a b", "f", "t", "o"], new[] { profile.UnlockedAvatars, profile.UnlockedAvatarFrames, profile.UnlockedThemes, profile.UnlockedOrnaments }.Select(it => string.Join(' ', it)));
        // The server counts in milliseconds since 1970, so 5000 is 5 seconds. A missing date would
        // give null and fail.
        Assert.Equal(5, (_data.createdAt - DateTime.UnixEpoch)?.TotalSeconds);
    }
}
