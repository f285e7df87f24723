/*
 * Checks that what a player gains, spends or changes through LocalPlayer is applied correctly and
 * is still there after a restart. A test typically starts a player on a temporary folder, acts
 * through its progression objects, lets pending answers arrive with Services.Settle, and has the
 * state written with Update or Keep. It then starts another player on the same folder, which can
 * only know what reached the disk. Where a test leaves out the writing or the settling, the gap
 * itself is being tested. Time comes from a TestClock where days matter, and tests that alter game
 * content load their own copy first.
 */
using KalnBattle;
using KalnClient;
using KalnCore;
using KalnMeta;
using Newtonsoft.Json.Linq;

namespace Kaln.Tests;

public sealed class LocalPlayerTests : IDisposable
{
    /// <summary>
    /// xUnit builds a new instance of the class for each test case, InlineData rows included, so
    /// cases do not see each other's saves. Players within one case share the folder, which is what
    /// makes a restart possible.
    /// </summary>
    private readonly string _folder = Directory.CreateTempSubdirectory("kaln-player").FullName;

    public void Dispose() => Directory.Delete(_folder, true);

    /// <summary>
    /// Static and therefore shared by the tests of this class. A test that changes content must
    /// call GameContent.Load itself, or its change would leak into the others.
    /// </summary>
    private static readonly GameContent _content = GameContent.Load(Folders.Content);

    /// <summary>
    /// Stands for a battle in which no hero gains experience. It is shared, so it has to stay
    /// empty.
    /// </summary>
    private static readonly Dictionary<string, int> _noXp = [];
    private static readonly IBattleStatisticQuery _statistics = Placeholder.Of<IBattleStatisticQuery>();

    /// <summary>
    /// Calling this a second time within a test plays the part of a restart: the new player reads
    /// the folder and knows nothing of what the earlier one still held in memory.
    /// </summary>
    private LocalPlayer Start() => new(_content, _folder);

    /// <summary>All that works on a player's state fits the content and each other.</summary>
    [Fact]
    public void ANewPlayerGrows()
    {
        var player = Start();
        var progression = player.Progression;
        var heroes = progression.UnitProgression.GetUnlockedUnitIds();
        // Both sides are sorted because only the set of heroes matters, not the order in which
        // they were unlocked.
        Assert.Equal(_content.Config.globalValues.initialGameState.initialHeroes.Order(), heroes.Order());
        var power = progression.playerProgression.GetCurrentPowerScore();
        Assert.True(power > 0);
        Assert.Equal(0, progression.UnitProgression.GetConfigOrderOfFaction(_content.Config.units.lineup.Values.First().FactionId));
        // The blanks around the name are deliberate: the restarted player further down must report
        // "Sarma" without them.
        Assert.Equal(ChangePlayerNameResult.OK, progression.playerProgression.ChangeName(" Sarma "));

        progression.UnitProgression.GrantXpLocally(heroes[0], 100_000);
        Assert.True((int)progression.UnitProgression.GetXpForUnit(heroes[0]).CurrentLevel > 1);
        // Evolving works on the saved data directly, so no shards or orbs are needed to reach the
        // top level.
        var hero = player.Data.units.GetUnits().First(it => it.unitId == heroes[0]);
        while (hero.progressionIndex < progression.UnitProgression.GetMaxProgressionLevel(heroes[0])) hero.Evolve();
        // At the top there is no further step, so the next level must equal the current one
        // instead of running past the end.
        Assert.Equal(hero.progressionIndex, progression.UnitProgression.GetNextProgressionLevel(heroes[0]));
        // Handing over the configuration again must also work with a fully grown hero in place,
        // not just at the start.
        progression.UpdateConfig(_content.Config);
        progression.UpdateGlobalConfig(_content.Global);
        player.Update();
        Assert.Equal("Sarma", Start().Progression.playerProgression.GetName());

        // A reset has to lead back to the power measured before the hero grew, and to the stamina
        // limit of the first power level.
        progression.ResetUser();
        Assert.Equal(power, progression.playerProgression.GetCurrentPowerScore());
        Assert.Equal(_content.Config.player.powerLevelsConfig[0].maxStamina, progression.playerProgression.GetMaxStamina());
    }

    /// <summary>Each comes once, to whoever has come that far or has stayed that long.</summary>
    [Theory, InlineData(2, 0, "first"), InlineData(3, 0, "first won"), InlineData(0, 1, "first"), InlineData(0, 2, "first stayed"), InlineData(4, 9, "first won stayed")]
    public void LettersComeInTheirTime(int battles, int days, string expected)
    {
        var content = GameContent.Load(Folders.Content);
        content.Server.letters = [new() { id = "first" }, new() { id = "won", battles = 3 }, new() { id = "stayed", days = 2 }];
        TestClock clock = new(new(2030, 1, 1, 12, 0, 0, DateTimeKind.Utc));
        LocalPlayer player = new(content, _folder, new(Time: clock));
        // This look comes before any battle or passing of time, so the player already exists at
        // the clock's starting time.
        Look();
        MadeUpPlayer.WinBattles(player, battles);
        // The two extra minutes move the clock on even in the rows with zero days.
        clock.Now += TimeSpan.FromDays(days) + TimeSpan.FromMinutes(2);
        Look();
        // Looking once more must not deliver a letter again. The lists compared below keep
        // duplicates, so a second copy would fail the test.
        Look();
        // The search finds title keys at any depth of the saved inbox and drops those of other
        // items by their prefix. Splitting at both signs leaves the id in second place, so a key
        // like "Letters/won_x" gives "won".
        var titles = Newtonsoft.Json.Linq.JObject.Parse(SavedDataJson.Serialize(player.Data.inbox)).SelectTokens("$..titleKey").Select(it => $"{it}").Where(it => it.StartsWith("Letters/", StringComparison.Ordinal));
        Assert.Equal(expected.Split(' ').Order(), titles.Select(it => it.Split('/', '_')[1]).Order());

        void Look()
        {
            player.Progression.InboxProgression.FetchNewState(null);
            player.Services.Settle();
            player.Progression.InboxProgression.FetchNewState(null);
            player.Services.Settle();
        }
    }

    /// <summary>The state is read before anybody knows the way to the server.</summary>
    [Fact]
    public void ADamagedStateIsSentToWhoeverCanMendIt()
    {
        var server = EnvironmentData.For("game.example.org");
        LocalPlayer Begin() => new(_content, _folder, new(server));
        var folder = Path.Combine(_folder, "servers", server.EnvironmentName);
        // The first start creates the server's folder, without which writing the damaged file
        // below would fail. It also shows that a healthy start sends nothing.
        _ = Begin();
        var sent = Path.Combine(folder, "log_uploads.json");
        Assert.False(File.Exists(sent));
        // A lone opening brace is not valid JSON, so the next start cannot read the state.
        // Constructing the player must be enough to get the report written, as nothing else is
        // called on it.
        File.WriteAllText(Path.Combine(folder, "user_progression.json"), "{");
        _ = Begin();
        Assert.Contains("USER_PROGRESS", File.ReadAllText(sent), StringComparison.Ordinal);
    }

    [Fact]
    public void QuestsAndLoginBonusesAreKept()
    {
        var player = Start();
        var quests = player.Progression.questProgression;
        var models = quests.GetRegularQuestModels();
        // Exactly one of the four quests is a laundry list, and the next check ties this to
        // rewards: that one has none, while the other three have some.
        Assert.Equal((4, 1), (models.Count, models.Count(quest => quest.IsLaundryList())));
        Assert.All(models, quest => Assert.Equal((QuestStatus.Running, quest.IsLaundryList()), (quest.Status(), quest.Rewards().Count == 0)));
        Assert.Equal(7, quests.GetDailyLoginBonusItems().Count);
        player.Update();
        // Compares the ids in order, so quests drawn afresh or reshuffled at the restart would be
        // noticed.
        Assert.Equal(models.ConvertAll(quest => quest.Id), Start().Progression.questProgression.GetRegularQuestModels().ConvertAll(quest => quest.Id));
    }

    /// <summary>Whenever the game ends, the price of a summon is written together with what came, or neither is.</summary>
    [Fact]
    public void ASummonIsKeptWhole()
    {
        var player = Start();
        // The cap is ignored so that all 30 tokens arrive. The summon costs 10, which leaves 20.
        player.Progression.resourceProgression.AddResourceLocally(ResourceType.summoningToken, 30, ignoreResourceCap: true);
        player.Update();
        var before = Owned(player);
        // Nobody has to be told for it to count.
        player.Progression.productsProgression.SummonFromPortalIfAffordable("summoningPortal10", null, false, null);
        // The summon has happened in memory but has not been written, so a restart must still find
        // all 30 tokens and none of the new things.
        Assert.Equal(before, Owned(Start()));
        player.Update();
        var after = Owned(player);
        Assert.Equal(after, Owned(Start()));
        Assert.Equal((before.Tokens - 10, true), (after.Tokens, after.Things > before.Things));

        // Reduces the possessions to two numbers that can be compared. A hero waiting to be
        // unlocked counts as 1000, so a summon that brings a hero and no shards still raises the
        // sum.
        static (int Tokens, int Things) Owned(LocalPlayer player)
        {
            var (it, units) = (player.Progression, player.Progression.UnitProgression);
            return (it.resourceProgression.GetResourceAmount(ResourceType.summoningToken),
                units.GetAllUnits().Sum(unit => it.resourceProgression.GetResourceAmount(ResourceCategory.Shards, unit.Id) + (unit.IsPendingUnlock() ? 1000 : 0))
                + it.UpgradeProgression.GetUpgrades().Sum(upgrade => upgrade.GetAmount()));
        }
    }

    /// <summary>A present for the tenth day is none on the first.</summary>
    [Fact]
    public void LettersComeWhenTheirTimeHasCome()
    {
        var content = GameContent.Load(Folders.Content);
        content.Server.letters = [new() { id = "battles", battles = 2 }, new() { id = "days", days = 3 }];
        TestClock clock = new(new(2026, 12, 28, 12, 0, 0, DateTimeKind.Utc));
        var player = Start();
        // Read starts a new player itself, and the local Start stores it in the shared variable.
        // The battles below are therefore fought by the player that Read has just created.
        Assert.Equal("", Read());
        for (var i = 1; i <= 2; i++) player.EndBattle(i, 3, false, _noXp, _statistics);
        // Must come before the next Read, which replaces this player with one that knows only what
        // is on disk.
        player.Keep();
        Assert.Equal("battles", Read());
        clock.Now = clock.Now.AddDays(3);
        // The first letter must still be there, and only once, when the second arrives exactly
        // three days after the start.
        Assert.Equal("battles days", Read());

        LocalPlayer Start()
        {
            player = new(content, _folder, new(Time: clock));
            _ = player.Progression;
            // Several rounds give answers that lead to further requests the time to arrive before
            // the inbox is read.
            for (var i = 0; i < 3; i++)
            {
                player.Services.Update();
                player.Services.Settle();
            }
            return player;
        }

        string Read() => string.Join(' ', Start().Progression.InboxProgression.GetInboxItems().OfType<ATextInboxItem>().Select(it => it.titleKey!.Split('/', '_')[1]).Order());
    }

    /// <summary>Nothing is paid for these, so that nothing else would have them written.</summary>
    [Fact]
    public void WhatATapChangesIsWritten()
    {
        var player = Start();
        var (it, units) = (player.Progression, player.Progression.UnitProgression);
        // The taps need goods to work with: upgrades, items to put on and whatever else they use
        // up.
        it.playerProgression.CheatFillInventory(null);
        var hero = units.GetUnlockedUnitIds()[0];
        // With all six slots filled the hero is ready for promotion, so that the promotion tap has
        // something to change.
        for (var slot = 0; slot < 6; slot++) player.Data.units.GetUnit(hero).ApplyUpgrade(slot);
        // A new power level would be written, too.
        for (var i = 0; i < 50; i++) it.playerProgression.UpdatePowerLevelLocally();
        // Looks through heroes and slots for the first place that an owned item fits. First throws
        // if there is none, so the test stops here instead of tapping with a missing item.
        var (wearer, place, item) = units.GetUnlockedUnitIds().SelectMany(id => Enum.GetValues<ItemSlot>(), (id, slot) => (Id: id, Slot: slot))
            .Select(at => (at.Id, at.Slot, Item: units.GetEquippableItemsOfUnitForSlot(at.Id, at.Slot).Keys.Select(item => item.ItemId).OfType<ItemInventoryId>().FirstOrDefault())).First(at => at.Item is not null);
        var quest = it.questProgression.GetRegularQuestModels()[0].Id;
        (string What, Action Tap)[] taps =
        [
            ("name", () => it.playerProgression.ChangeName("Sarma")),
            ("avatar", () => it.playerProgression.ChangeAvatar(new("other", "frame"))),
            ("profile", () => it.playerProgression.ChangePlayerProfile("theme", "ornament")),
            ("line-up", () => units.SetBattleLineupLocally("here", [hero])),
            ("machine", () => units.SetBattleMachineOfWarLineupLocally("here", "machine")),
            ("experience", () => units.GrantXpLocally(hero, 10)),
            ("promotion", () => units.PromoteUnit(hero)),
            ("item put on", () => units.EquipItem(wearer, place, item!)),
            ("item taken off", () => units.UnequipItem(wearer, place)),
            ("lesson", () => it.FeatureUnlocker.MarkTutorialAsSeen("lesson")),
            ("page", () => it.FeatureUnlocker.TryMark(Seen.PlayerProfile, ["frame", "new"])),
            ("quest", () => it.questProgression.MarkNewQuestAsSeenByQuestScreen(quest)),
            ("campaign played", () => it.campaignProgressions.SetLastPlayedCampaign(CampaignType.Standard, "other")),
        ];
        // Faults are collected by name rather than asserted one at a time, so a single run shows
        // all taps that fail.
        List<string> wrong = [];
        // The order matters, since the taps share one player: an item has to be put on before it
        // can be taken off.
        foreach (var (what, tap) in taps)
        {
            // Writes whatever is still open from the tap before, so that a difference found
            // afterwards belongs to this tap alone.
            player.Keep();
            var before = SavedDataJson.Serialize(player.Data);
            tap();
            var after = SavedDataJson.Serialize(player.Data);
            // Runs the save's own step instead of Keep, because the question is whether the save
            // notices the change by itself.
            player.Save.Update();
            SavedDataDigest.Check(File.ReadAllText(Path.Combine(_folder, "user_progression_local.json")), out var written);
            // A tap without effect would leave file and state equal and so pass unnoticed, hence
            // it is reported as a fault of its own.
            if (after == before) wrong.Add($"{what}: changes nothing");
            else if (written != after) wrong.Add($"{what}: is not written");
        }
        Assert.Empty(wrong);
    }

    /// <summary>Nobody gives an item away for one that only others can wear.</summary>
    [Fact]
    public void TheForgeOffersWhatTheWearerCanWear()
    {
        var content = GameContent.Load(Folders.Content);
        // No hero belongs to this faction, so the item cannot be worn by the hero chosen below and
        // must not be offered.
        content.Config.items[new("itemCritAltU")].allowedFactions = ["Nobodies"];
        LocalPlayer player = new(content, _folder);
        var (progression, items) = (player.Progression, player.Progression.itemProgression);
        foreach (var resource in (ResourceType[])[ResourceType.gold, ResourceType.dust]) progression.resourceProgression.SetResourceLocally(resource, 100_000);
        progression.resourceProgression.AddResourceLocally(ResourceCategory.ItemAscensionResource, nameof(ItemRarity.Uncommon), 9);
        // The hero must accept critical items in the first slot, and is then raised to at least
        // uncommon before the item is ascended.
        var hero = progression.UnitProgression.GetUnlockedUnits().First(unit => unit.GetEligibleItemCategory(ItemSlot.Slot1) == ItemType.I_Crit);
        while (hero.GetRarity() < UnitRarity.Uncommon) player.Data.units.GetUnit(hero.Id).Evolve();
        // Equipping and upgrading both hand back the item, and worn is replaced each time so that
        // the loop tests its latest level.
        var worn = progression.UnitProgression.EquipItem(hero.Id, ItemSlot.Slot1, (ItemInventoryId)items.CreateAndGetInventoryItem(new("itemCritC"))!.ItemId!).Item!;
        while (!worn.IsMaxLevel()) worn = items.UpgradeItem(worn.ItemId!)!;
        Assert.Equal(ItemAscensionStatus.OK, items.AscendItem(worn.ItemId!, _ => { }));
        player.Services.Settle();
        var choice = Assert.Single(progression.InboxProgression.GetInboxItems().OfType<DelayedItemAscensionDraftInboxItem>());
        // With the other uncommon item ruled out, both sides of the choice fall to the same one.
        Assert.Equal([new("itemCritU"), new("itemCritU")], new[] { choice.itemConfigIdA, choice.itemConfigIdB });
    }

    /// <summary>The game may end after the player has confirmed: then the hero has either begun anew and its goods wait in the inbox, or nothing has happened.</summary>
    [Theory, InlineData(""), InlineData("before the answer"), InlineData("before it is saved"), InlineData("after the answer, before it is saved")]
    public void WhoeverBeginsAnewGetsBackAllThatTheHeroHasUsedUp(string end)
    {
        var player = Start();
        player.Services.Settle();
        var (p, units) = (player.Progression, player.Progression.UnitProgression);
        var hero = units.GetUnlockedUnitIds()[0];
        // Supplies more than is used below, so that no step fails for want of goods. Two reset
        // tokens are given and one is spent.
        foreach (var reward in (string[])["gold:100000", "unitResetToken:2", $"shards_{hero}:500", "xpBookRare:2", "xpBookCommon:3", "itemCritC", "itemHpC", "itemBlockC"]) Give(reward);
        foreach (var category in Enum.GetValues<ResourceCategory>().Where(it => it.IsAbilityToken() || it.IsHeroAscensionOrb()))
            p.resourceProgression.AddResourceLocally(category, units.GetUnit(hero).GetProperties().GrandAllianceId!, 50);
        foreach (var upgrade in _content.Config.units.lineup[hero].upgrades.SelectMany(it => it)) p.UpgradeProgression.AddUpgradeLocally(upgrade, 3);
        // Taken after the gifts and before anything is spent: this is the state the reset has to
        // restore.
        var before = Look();

        for (var i = 0; i < 3; i++) units.AscentOrEvolveOrUnlockUnit(hero);
        foreach (var book in (string[])["xpBookRare", "xpBookCommon", "xpBookCommon"]) units.ConsumeXpBook(hero, book);
        // Six filled slots allow the promotion, which empties them and raises the rank to 1. The
        // single upgrade after it explains the count of 1 checked below.
        for (var slot = 0; slot < 6; slot++) units.ApplyUpgrade(hero, slot);
        units.PromoteUnit(hero);
        units.ApplyUpgrade(hero, 1);
        for (var i = 0; i < 4; i++) units.UpgradeAbility(hero, i % 2 == 0);
        var worn = p.itemProgression.GetAllInventoryItems().Find(item => units.GetItemSlotForItemType(hero, item.ItemType()) != null)!;
        Assert.NotNull(units.EquipItem(hero, units.GetItemSlotForItemType(hero, worn.ItemType())!.Value, (ItemInventoryId)worn.ItemId!).Item);
        player.Services.Settle();
        // Puts the grown hero on disk. This is what a restart falls back to when the reset itself
        // was not written.
        player.Keep();
        var grown = Look();
        Assert.Equal((3, 1, 1), (player.Data.units.GetUnit(hero).progressionIndex, player.Data.units.GetUnit(hero).rank, player.Data.units.GetUnit(hero).upgrades.Count));

        // Refused, since nobody has seen what comes back.
        var items = player.Data.units.GetUnit(hero).items.ToList();
        units.ResetUnit(hero, null, null);
        // The reset shows in memory at once and is taken back when the refusal arrives with
        // Settle. The worn item is compared separately because Look leaves it out.
        Assert.NotEqual(grown, Look());
        player.Services.Settle();
        Assert.Equal((grown, Assert.Single(items)), (Look(), Assert.Single(player.Data.units.GetUnit(hero).items)));

        List<RewardDto>? shown = null;
        DelayedRewardsInboxItem? given = null;
        // The preview has to come first, as a reset without it is refused. Single also checks that
        // exactly one worn item would be taken off.
        units.FetchResetUnitPreview(hero, (rewards, context) => (shown, _) = (rewards, Assert.Single(context!.unequippedItems!)));
        player.Services.Settle();
        Assert.Equal(grown, Look());
        units.ResetUnit(hero, item => given = item, null);
        // "before the answer" writes the request but does not wait, "before it is saved" does
        // neither, and the other two cases take the answer without writing it.
        if (end == "before the answer") player.Keep();
        else if (end != "before it is saved") player.Services.Settle();
        if (end == "")
        {
            // What was shown in advance and what is handed over must agree in content and order.
            Assert.Equal($"{string.Join(", ", shown!)}", string.Join(", ", given!.rewards!));
            p.productsProgression.ClaimDelayedRewards(new(given));
        }
        else
        {
            (player, p, units) = (null!, null!, null!);
            player = Start();
            (p, units) = (player.Progression, player.Progression.UnitProgression);
            // If the request was written before the end, its answer arrives here and puts the
            // goods into the inbox. Otherwise the inbox holds none of them.
            player.Services.Settle();
            // The list is copied first because claiming can change the inbox while it is being
            // walked through.
            foreach (var waiting in p.InboxProgression.GetInboxItems().OfType<DelayedRewardsInboxItem>().ToList()) p.productsProgression.ClaimDelayedRewards(new(waiting));
        }
        // Both cases ending in "saved" lost the reset, so the hero is still grown. In the others
        // only the reset token is gone, and adding it back must give exactly the state from
        // before.
        if (end.EndsWith("saved", StringComparison.Ordinal)) Assert.Equal(grown, Look());
        else
        {
            p.resourceProgression.AddResourceLocally(ResourceType.unitResetToken, 1);
            Assert.Equal(before, Look());
        }

        // Takes "id:amount", or an id alone for one piece: "gold:100000" gives 100000 and
        // "itemCritC" gives 1.
        void Give(string reward) => p.LootProgression.ProcessRewardLocally(p.LootProgression.GetReward(reward.Split(':')[0], reward.Contains(':') ? int.Parse(reward.Split(':')[1]) : 1), LootSource.Inbox);

        // With all that it wears and has learned.
        string Look()
        {
            var unit = JObject.FromObject(player.Data.units.GetUnit(hero));
            unit.Remove("items");
            // Turns possessions and hero into one sorted text, so that two states are equal
            // whatever order things were gained in, and a failure shows the differing line.
            return string.Join("\n", Enum.GetValues<ResourceCategory>().Where(it => it != ResourceCategory.Unknown).SelectMany(it => p.resourceProgression.GetAllAmountsOfCategory(it)).Select(it => $"{it}")
                .Concat(p.UpgradeProgression.GetUpgrades().Select(it => $"{it.Id} {it.GetAmount()}")).Concat(p.consumablesProgression.GetAllXpBooks().Select(it => $"{it.Id} {it.GetAmount()}"))
                .Concat(p.itemProgression.GetAllInventoryItems().Select(it => $"{it.ConfigId} {it.Amount}")).Order(StringComparer.Ordinal).Append($"{unit}"));
        }
    }

    [Fact]
    public void AchievementsPayOnce()
    {
        AchievementId id = new("victories");
        var player = Start();
        // The same battle won five times counts as five victories.
        for (var i = 0; i < 5; i++) player.EndBattle(1, 3, false, _noXp, _statistics);
        var progression = player.Progression;
        var before = progression.resourceProgression.GetResourceAmount(ResourceType.gold);
        Assert.Equal(200, progression.AchievementProgression.ClaimReward(id, isCheat: false)!.Amount);
        Assert.Equal(before + 200, progression.resourceProgression.GetResourceAmount(ResourceType.gold));
        player.Update();
        var later = Start().Progression.AchievementProgression;
        // The claim must be remembered across a restart: nothing is paid again, while the progress
        // of 5 stays and the milestone has moved on to 1.
        Assert.Null(later.ClaimReward(id, isCheat: false));
        Assert.Equal((5, 1), (later.GetCurrentProgress(id), later.GetCurrentMilestoneIndex(id)));
    }

    [Fact]
    public void BadgesFollowWhatThePlayerDoes()
    {
        var player = Start();
        var (progression, hero) = (player.Progression, player.Progression.UnitProgression.GetUnlockedUnitIds()[0]);
        Assert.Equal(ImprovementState.None, progression.ImprovementCalculator.GetForUnitUpgrade(hero, 0));
        // One piece of the upgrade for slot 0 is all it takes for the badge to turn green, and
        // using it up must clear the badge again.
        progression.UpgradeProgression.AddUpgradeLocally(progression.UnitProgression.GetUpgradesForUnit(hero)[0].UpgradeId!, 1);
        player.Update();
        Assert.Equal(ImprovementState.Green(1), progression.ImprovementCalculator.GetForUnitUpgrade(hero, 0));
        Assert.Equal(ImprovementLevel.Green, progression.ImprovementCalculator.GetForUnit(hero).Level);
        progression.UnitProgression.ApplyUpgrade(hero, 0);
        player.Update();
        Assert.Equal(ImprovementState.None, progression.ImprovementCalculator.GetForUnitUpgrade(hero, 0));
        // Asks only that green is gone, since the hero as a whole may still show a badge for some
        // other reason.
        Assert.NotEqual(ImprovementLevel.Green, progression.ImprovementCalculator.GetForUnit(hero).Level);
    }

    [Fact, Trait("Category", "Slow")]
    public void WhatIsWonStaysWon()
    {

        var player = Start();
        Assert.Equal(1, player.NextBattle);
        player.EndBattle(1, 3, false, _noXp, _statistics);
        // A result of 0 is a defeat, so battle 2 remains the next one.
        player.EndBattle(2, 0, false, _noXp, _statistics);
        Assert.Equal(2, Start().NextBattle);
        // Nothing is written by hand here: EndBattle has to save by itself, as the next start
        // already reads its result.
        Start().EndBattle(2, 3, false, _noXp, _statistics);

        // The power goes while the next battle is written.
        var file = Directory.GetFiles(_folder, "user_progression*.json").Single();
        Start();
        var text = File.ReadAllText(file);
        // Half a file stands for a write that was cut off. The victory in battle 2 must survive
        // it, so that battle 3 is next.
        File.WriteAllText(file, text[..(text.Length / 2)]);
        Assert.Equal(3, Start().NextBattle);

        // Each round restarts twice, so every victory passes through the disk. The loop ends once
        // a victory no longer leads further, and the limit of 300 keeps it from running on.
        for (var i = 3; Start().NextBattle == i && i < 300; i++) Start().EndBattle(i, 3, false, _noXp, _statistics);
        var last = Start().NextBattle;
        // Battle numbers run on from 1 across the campaigns, so the last number equals the total
        // count of battles.
        Assert.Equal(_content.Config.battles.campaigns.InOrder.Sum(it => it.Campaign.battles.Count), last);
        Start().EndBattle(last, 3, false, _noXp, _statistics);
        Assert.Equal(last, Start().NextBattle);
        // With nothing left to win, the way leads to a battle that is still worth something.
        var (_, campaign, index) = new LocalCampaign(Start()).Next;
        Assert.Equal(campaign.battles.Count - 1, index);

        // Whoever has no other side ends among the elite, where each battle can be fought a few times a day.
        var content = GameContent.Load(Folders.Content);
        content.Config.battles.campaigns.Remove(CampaignType.Mirror);
        content.Config.battles.campaigns.Remove(CampaignType.EliteMirror);
        // Uses the same folder, so this player has all the victories but finds the two mirror
        // campaigns gone from the content.
        player = new(content, _folder);
        LocalCampaign campaigns = new(player);
        (var type, campaign, index) = campaigns.Next;
        var attempts = player.Progression.campaignProgressions.GetCampaign(type, campaign.id)!.GetTokenProgression(index)!;
        while (attempts.CanSpendDefaultAmount()) attempts.SpendDefaultAmount();
        // Once the attempts at this battle are used up, the way leads to the one before it.
        Assert.Equal(index - 1, campaigns.Next.Index);
    }

    /// <summary>Heroes grow with what they fought, and new ones join with the first victory that gives them.</summary>
    [Fact]
    public void BattlesLetHeroesGrow()
    {
        var player = Start();
        var units = player.Progression.UnitProgression;
        var hero = units.GetUnlockedUnitIds()[0];
        player.EndBattle(1, 3, false, new Dictionary<string, int> { [hero] = 4 }, _statistics);
        // An entry of 4 for the hero in battle 1 is enough to reach level 2.
        Assert.Equal(2, (int)units.GetXpForUnit(hero).CurrentLevel);

        // The hero comes with the first victory in battle 2, even with a result of 1. Winning it
        // again must not give the hero a second time.
        Assert.Single(player.EndBattle(2, 1, false, _noXp, _statistics).Rewards, reward => reward.Reward?.Type == RewardType.Hero);
        Assert.DoesNotContain(player.EndBattle(2, 1, false, _noXp, _statistics).Rewards, reward => reward.Reward?.Type == RewardType.Hero);
        MadeUpPlayer.GoOn(player);
        player.Keep();
        Assert.Equal(3, Start().Progression.UnitProgression.AmountOfUnlockedUnits());
        // New heroes join the player but not the line-up, which still holds just the first one.
        Assert.Equal([hero], Start().GetLineup(1));
    }
}
