/*
 * Checks campaign events in two ways: directly on the progression classes, and through the whole
 * game by taps on an EventGame. For the direct tests, BeginEvent alters the loaded content, writes
 * a save with one running event into a temporary folder and returns a LocalPlayer that reads that
 * folder. A restart is played by making another LocalPlayer on the same folder. Content that a
 * player should see, such as a reward road, has to be in _content before BeginEvent is called.
 */
using Engine;
using KalnBattle;
using KalnClient;
using KalnCore;
using KalnMeta;

namespace Kaln.Tests;

public sealed class CampaignEventTests : IDisposable
{
    private const string Lent = "belvoraPellion";
    private static readonly CampaignEventBattleLocation _first = new(CampaignEventDifficultyMode.Standard, 0);

    /// <summary>
    /// xUnit makes a new instance for each test, so the changes BeginEvent makes to the content and
    /// the save do not reach the next test.
    /// </summary>
    private readonly string _folder = Directory.CreateTempSubdirectory("kaln-campaign-event").FullName;
    private readonly GameContent _content = GameContent.Load(Folders.Content);

    public void Dispose()
    {
        // The shift of the clock is static and would outlive this instance, so it goes back to
        // zero for whatever runs next.
        TimeManager.SetTimeTravel(0, null);
        Directory.Delete(_folder, true);
    }

    /// <summary>The first battles of the game as an event.</summary>
    private LocalPlayer BeginEvent(params LiveEventProgressionDataModule[] further)
    {
        // Takes battles 0 and 1 of the first standard campaign; the range throws if there are
        // fewer. Two attempts each let a test fight once and still find one left.
        List<CampaignConfigDto> battles = _content.Config.battles.campaigns[CampaignType.Standard][0].battles[..2];
        battles.ForEach(battle => battle.maxAttempts = 2);
        // The id has to equal standardCampaignId below, and the nodes below name these same
        // battles by battleId.
        _content.Config.battles.campaigns[CampaignType.Event] = [new() { id = "easy", battles = battles }];
        // The numbers return in the assertions: a gold victory scores 5 + 7 = 12, and the gold
        // medal pays 9 gems. The index of a node is what a battle location refers to, so _first
        // means the node with index 0.
        CampaignEventModuleData module = new()
        {
            type = LiveEventModuleType.CampaignEvent, progressPoints = new() { standardNormal = new() { @base = 5, gold = 7 } },
            selectedCampaign = new()
            {
                eventCampaignId = "event", selectedCampaignState = new(),
                selectedCampaignConfig = new()
                {
                    standardCampaignId = "easy", borrowedCharacters = [Lent],
                    standardBattles = [.. battles.Select((battle, i) => new CampaignNodeDto
                    {
                        type = MapNodeType.campaignBattle, index = i, campaignBattleId = battle.battleId, rarity = UnitRarity.Rare, loot = new() { goldMedal = "gems:9" },
                    })],
                },
            },
        };
        UserProgressionDataLoader loader = new(UserProgressionDataLoader.LOCAL_ENVIRONMENT, new KalnLogger(), folder: _folder);
        var (data, isNew) = loader.LoadOrCreate();
        loader.InitModel(data, isNew, _content.Config);
        // The slot runs from yesterday to tomorrow by the clock without time travel, so the event
        // is active whenever the test runs.
        data.liveEvents.liveEvents.Add(new()
        {
            liveEventId = new("live"), liveEventConfigId = new("config"), visibleUntil = TimeManager.CurrentClientTimeUtcNoTimeTravel().AddDays(2),
            activeTimeSlot = new(TimeManager.CurrentClientTimeUtcNoTimeTravel().AddDays(-1), TimeManager.CurrentClientTimeUtcNoTimeTravel().AddDays(1)), components = [module, .. further],
        });
        // Has to come before the LocalPlayer is made, since that one learns of the event from the
        // folder and not from this data object.
        loader.Save(data);
        return new(_content, _folder);
    }

    [Fact]
    public void AVictoryInAnEventIsStillThereAfterARestart()
    {
        LocalPlayer player = BeginEvent();
        UserProgression progression = player.Progression;
        ICampaignEventProgression events = progression.CampaignEventProgression;
        CampaignEventBattleData battle = events.GetBattle(_first, null)!;
        // Ids have as many digits as the last one.
        Assert.Equal("1", (battle.Config with { BattleId = "001" }).Number);
        // The event lends one hero, and the expected rarity is the Rare of the node, not something
        // the player has earned.
        IUnitModel lent = Assert.Single(events.GetBorrowableUnits(battle.Config, null));
        Assert.Equal((true, true, UnitRarity.Rare), (lent.UnitId.IsBorrowed, lent.IsUnlocked(), lent.GetRarity()));
        CampaignBattleInfo info = events.GetBattleInfo(_first, null, null)!;
        Assert.True(info.EnemyPower > 0 && info.DifficultyIndex < progression.UnitProgression.GetMaxDifficultyIndex());
        Assert.Contains(events.PossibleRewardsLeftForLocation(_first, null), reward => reward is { Source: LootSource.CampaignEventMedalGold, MaxAmount: 9 });

        // Taken before the battle, as both amounts are compared with later ones.
        int gems = progression.resourceProgression.GetResourceAmount(ResourceType.gems), stamina = progression.staminaProgression.GetCurrentAmount();
        TempBattleData fought = new();
        fought.SetHeroes([lent]);
        // The answer comes through a callback. It stays false until Settle has let the services
        // finish, so the assertion must follow that call.
        bool started = false;
        events.StartBattle(_first, fought, answer => started = answer);
        player.Services.Settle();
        Assert.True(started);
        Assert.Equal(stamina - battle.Config.StaminaCost, progression.staminaProgression.GetCurrentAmount());
        CampaignBattleResult result = events.CompleteBattle(
            new(fought, Placeholder.Of<IBattleStatisticQuery>(), [], [], []), _first, 1, false, false, 0, new("live"), 3, info.EnemyPower);
        // Base 5 plus gold 7, so the sum also proves that the victory was counted as a gold one.
        Assert.Equal(12, result.ScoreBreakdown.Sum(excludeBonus: false));
        Assert.Contains(result.LootResult.Rewards, reward => reward is { Source: LootSource.CampaignEventMedalGold, Reward.Amount: 9 });
        player.Update();

        // Shares no progression with the first player, so the stars, medal and tokens below must
        // have come from the save.
        progression = new LocalPlayer(_content, _folder).Progression;
        events = progression.CampaignEventProgression;
        battle = events.GetBattle(_first, null)!;
        Assert.Equal((1, Medal.Gold, 1), (battle.State.Stars, battle.State.Medal, battle.State.timesWon));
        // Two attempts less the one fought.
        Assert.Equal(1, events.GetCampaignTokenProgression(_first)!.GetCurrentAmount());
        // A lower bound, because other rewards of the victory may hold gems too.
        Assert.True(progression.resourceProgression.GetResourceAmount(ResourceType.gems) >= gems + 9);
    }

    /// <summary>
    /// The first reward is a chest in both cases, so it is the second one that decides between the
    /// two popups.
    /// </summary>
    [Theory, InlineData("chestStar", nameof(IViewCommandExecutor.ShowGenericChestContentPopup)), InlineData("gold:5", nameof(IViewCommandExecutor.ShowMilestoneRewardsPopup))]
    public void ARoadOfChestsTellsWhatLiesInTheNext(string second, string shown)
    {
        // Gives the steps 10 and 20. The key "road" must match progressRewardsConfigId in the
        // module below.
        _content.Config.loot.tieredProgressRewards![new("road")] = [.. new[] { "chestStar", second }.Select((reward, i) => new TieredProgressRewardDto { requiredProgress = 10 * (i + 1), rewardStringOrChestId = new(reward) })];
        LocalPlayer player = BeginEvent(new TieredProgressRewardsEventModuleData { type = LiveEventModuleType.ProgressRewardsEventModule, uuid = new("track"), progressRewardsConfigId = new("road") });
        Fake<IViewCommandExecutor> commands = Fake<IViewCommandExecutor>.New();
        commands.Object.ShowCampaignEventRewards(player.Progression);
        // Single also fails if a second popup is opened on top of the expected one.
        Assert.Equal(shown, Assert.Single(commands.Calls).Operation);
    }

    /// <summary>Nobody is left without a way on: the result stays until the next battle begins.</summary>
    [Fact, Trait("Category", "Slow")]
    public void ALostBattleIsFoughtAnewOnceThereIsEnergy()
    {
        using EventGame game = new(_content, "campaignEvent", nameof(CampaignEventGameModeButton));
        foreach (string tap in (string[])["CampaignEvents/Ce_Screen_Preview", "CampaignEvents/Ce_Screen_Start", "CampaignEvents/Ce_ConfirmPopup_Confirm"]) game.Tap(tap);
        game.SeeRewards();
        foreach (string tap in (string[])["UI/LinearHeroEvent_BattleContainer_Title", "UI/BattlePreviewPopup_Battle", "StartBattle"]) game.Tap(tap);
        game.End(BattleEndReason.EnemyWon);
        game.Await("Retry");
        IStaminaProgression energy = game.Progression.staminaProgression;
        // With no energy the first Retry leads to the refill popup, and the gems set below pay for
        // the refill. The second Retry then gets through to the placing of heroes.
        energy.Spend(energy.GetCurrentAmount());
        game.Progression.resourceProgression.SetResourceLocally(ResourceType.gems, 10_000);
        game.Tap("Retry");
        game.Tap("UI/OutOfStaminaPopup_Refill");
        game.Tap("Retry");
        game.Await("StartBattle");
        Assert.DoesNotContain(SceneObject.FindAll<EndScreen>(), it => !it.IsHidden());
        Assert.Empty(game.Errors);
    }

    /// <summary>By taps, from the choice of a campaign on. The clock goes on when no attempts are left.</summary>
    [Fact, Trait("Category", "Slow")]
    public void ACampaignIsChosenAndPlayedUntilItsLastReward()
    {
        // Bounds the loop, so that a campaign whose rewards cannot be reached fails at the count
        // below instead of running forever.
        const int MostFights = 30;
        using EventGame game = new(_content, "campaignEvent", nameof(CampaignEventGameModeButton));
        ICampaignEventProgression events = game.Progression.CampaignEventProgression;
        game.Tap("CampaignEvents/Ce_Screen_Preview");
        game.Tap("CampaignEvents/Ce_Screen_Start");
        game.Tap("CampaignEvents/Ce_ConfirmPopup_Confirm");
        game.SeeRewards();
        // What is new stands in front.
        Assert.Equal("forge", events.GetEventCampaignId());
        Assert.Equal(7, CountRewardsLeft());
        while (game.Fought < MostFights && CountRewardsLeft() > 0)
        {
            // Read again in every round, since a victory can unlock further battles. If none of
            // the open ones has an attempt left, a day must pass before the next fight.
            List<CampaignEventBattleData> open = [.. events.GetBattles(CampaignEventDifficultyMode.Standard, null).Values.Where(it => it.State.IsUnlocked)];
            if (open.Find(it => events.GetCampaignTokenProgression(it.Config.Location)!.CanSpendDefaultAmount()) is null) game.WaitADay();
            // The gold button knows the way, also when the road is won.
            game.Tap("UI/LinearHeroEvent_BattleContainer_Title");
            // The first fight takes the borrowed hero, which the check after it relies on; later
            // ones name no hero.
            game.Fight(game.Fought == 0 ? "ferrantDrevanus:borrowed" : null);
            // A tap there tells how strong the hero was that fought, not the player's own.
            if (game.Fought == 1) Assert.Equal(["ferrantDrevanus"], game.Shown.Where(it => it.UnitId.IsBorrowed).Select(it => it.Id));
        }
        Assert.Equal(0, CountRewardsLeft());

        // What was won with all stars need not be fought again.
        game.WaitADay();
        int tickets = game.Progression.resourceProgression.GetResourceAmount(ResourceType.raidTicket);
        game.Tap("Level1");
        game.Tap("UI/BattlePreviewPopup_Raid");
        game.Tap("UI/RaidRewardsScreen_Again");
        game.Tap("UI/RaidRewardsScreen_Done");
        game.SeeRewards();
        Assert.Equal(tickets - 2, game.Progression.resourceProgression.GetResourceAmount(ResourceType.raidTicket));
        Assert.Empty(game.Errors);

        // Asks for the models anew at each call. A missing model compares as null, not false, and
        // so is not counted as a reward left.
        int CountRewardsLeft() => game.Progression.TieredProgressRewardsProgression.GetModels(events.GetTieredRewardEventModuleDataComponent()!.uuid).Count(it => it?.IsClaimed() == false);
    }
}
