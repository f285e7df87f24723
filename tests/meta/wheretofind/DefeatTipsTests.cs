/*
 * Tests which tips DefeatTipsUtil offers after a lost battle and where their links lead. The
 * fields hold fakes that Create hands to the util; a test sets their answers with On and then
 * asks, mostly through LinkOf, which builds a new util with one tip for battle 1. Battles are
 * counted from 1 in the config and from 0 in addresses and links. Configuration errors are read
 * from _log.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta.Tests;

public class DefeatTipsTests
{
    private readonly TestLog _log = new();
    private readonly Fake<ICampaignProgression> _campaign = Fake<ICampaignProgression>.New();
    private readonly Fake<IFeatureUnlocker> _features = Fake<IFeatureUnlocker>.New();
    private readonly Fake<IPlayerProgression> _player = Fake<IPlayerProgression>.New();
    private readonly Fake<IWhereToFindUtil> _places = Fake<IWhereToFindUtil>.New();
    private readonly Fake<IImprovementCalculator> _badges = Fake<IImprovementCalculator>.New();
    private readonly Purse _purse = [];
    private readonly List<IUnitModel> _units = [];

    public DefeatTipsTests()
    {
        // Boss indices count from 0, so these are battles 5, 10 and 15.
        _campaign.On(nameof(ICampaignProgression.GetCampaignBattle), _ => new CampaignConfigDto())
            .On(nameof(ICampaignProgression.GetAllBossLocationIndices), _ => new List<int> { 4, 9, 14 });
        _player.On(nameof(IPlayerProgression.GetClaimedPowerLevel), _ => new Level(5));
    }

    /// <summary>
    /// The lambda copies _units when it is asked, so heroes added after Create are still found.
    /// </summary>
    private DefeatTipsUtil Create(Dictionary<string, DefeatTipDto> tips, params CampaignDefeatTipDto[] battles) => new(
        _log, Fake<ICampaignProgressions>.New().On(nameof(ICampaignProgressions.GetCampaign), _ => _campaign.Object).Object, _badges.Object,
        Fake<IUnitProgression>.New().On(nameof(IUnitProgression.GetUnlockedUnitsAndMachines), _ => _units.ToList()).Object, _purse.Fake.Object, _places.Object,
        _features.Object, Placeholder.Of<ITreasureBeachProgression>(), Placeholder.Of<IGuildBossProgression>(), _player.Object,
        new() { defeatTipConfigs = tips, campaignDefeatTipConfigs = [.. battles] });

    /// <summary>
    /// The text joins the action's name and the parameter, so an action None with "a" reads "Nonea"
    /// in the expectations.
    /// </summary>
    private static DefeatTipDto Tip(DefeatTipAction action, string parameter = "") => new() { Text = action + parameter, Action = action.ToString(), ActionParameter = parameter };
    private static CampaignDefeatTipDto For(string battle, string tip, string campaign = "campaign2") => new() { CampaignId = campaign, Battle = battle, DefeatTip1 = tip };
    /// <summary>
    /// Turns a battle number as the config writes it into the index of an address: battle 1 is
    /// index 0.
    /// </summary>
    private static CampaignAddress At(int battle, CampaignType type = CampaignType.Standard) => new(battle - 1, type, "campaign2");

    /// <summary>
    /// Null means either that the tip was left out or that it has no link; more than one tip would
    /// throw.
    /// </summary>
    private string? LinkOf(DefeatTipAction action, string parameter = "") =>
        Create(new() { ["t"] = Tip(action, parameter) }, For("1", "t")).GetDefeatTips(At(1)).SingleOrDefault()?.GoToLink;

    [Fact]
    public void ABattleHasTheTipsThatWereConfiguredLast()
    {
        // "3-5" covers battles 3, 4 and 5, and the later entry "4" replaces the tip of battle 4.
        // The id "a" exists as written, so a_1 is not used; "b" does not, so b_1 and b_2 both
        // apply.
        var tips = Create(
            new() { ["a"] = Tip(DefeatTipAction.None, "a"), ["a_1"] = Tip(DefeatTipAction.None, "a1"), ["b_1"] = Tip(DefeatTipAction.None, "b1"), ["b_2"] = Tip(DefeatTipAction.None, "b2") },
            For("3-5", "a"), For("4", "b"), For("3", "b", "campaign2 Elite"), For("1", "a", "campaign2 Event"), For("x", "a"), For("150", "c"));
        string Texts(CampaignAddress address) => string.Join(" ", tips.GetDefeatTips(address).Select(tip => tip.Text));

        Assert.Equal(("", "Nonea", "Noneb1 Noneb2", "Nonea", ""), (Texts(At(2)), Texts(At(3)), Texts(At(4)), Texts(At(5)), Texts(At(6))));
        Assert.Equal("Noneb1 Noneb2", Texts(At(3, CampaignType.Elite)));
        // The entry for "campaign2 Event" leaves no line here. "x" is no number and gives one
        // error, while battle 150 gives two, for its unknown tip and for the battle.
        Assert.Equal(
            ["Error Failed to parse number x in Defeat Tips for campaign campaign2", "Error Invalid TipId c for Campaign campaign2 150",
                "Error Sanity check failed, defeat tip for campaign2 battle 150. Check that the format for the battle is correct in the config."], _log.Lines);
    }

    [Fact]
    public void PlacesAreNamedOnceTheyAreOpenAndExplained()
    {
        // Three stages: the arena is closed, then open with its tutorial still outstanding, and
        // then named, because the tutorial belongs to level 3 and the player has claimed level 5.
        Assert.Null(LinkOf(DefeatTipAction.Link, "Arena"));
        _features.On(nameof(IFeatureUnlocker.HasUnlockedPvp), _ => true)
            .On(nameof(IFeatureUnlocker.GetGlobalTutorials), _ => new TutorialGlobalValuesDTO { AfterOpeningArena = "arena" });
        Assert.Null(LinkOf(DefeatTipAction.Link, "Arena"));
        // Its tutorial came with a level that the player jumped over.
        _player.On(nameof(IPlayerProgression.GetTutorialIdOfPowerLevel), arguments => (Level)arguments[0]! == new Level(3) ? "arena" : "");
        Assert.Equal("Arena", LinkOf(DefeatTipAction.Link, "Arena"));
        Assert.Equal("Shop", LinkOf(DefeatTipAction.Link, "Shop"));
    }

    /// <summary>
    /// Battle 20 is index 19, which is cut to the last reached index 7, while Elite 3 is index 2
    /// and already within reach. Boss 15 is index 14; with 10 reached the boss at 9 takes its
    /// place, and with 3 reached there is no boss to name. Battle 30 lies beyond the last boss and
    /// gives the reached index 20 itself.
    /// </summary>
    [Theory]
    [InlineData(DefeatTipAction.CampaignLevel, "campaign2 20", 7, "CampaignBattle.campaign2.Standard.7")]
    [InlineData(DefeatTipAction.CampaignLevel, "campaign2 Elite 3", 7, "CampaignBattle.campaign2.Elite.2")]
    [InlineData(DefeatTipAction.CampaignBoss, "campaign2 15", 10, "CampaignBattle.campaign2.Standard.9")]
    [InlineData(DefeatTipAction.CampaignBoss, "campaign2 15", 3, null)]
    [InlineData(DefeatTipAction.CampaignBoss, "campaign2 10", 20, "CampaignBattle.campaign2.Standard.9")]
    [InlineData(DefeatTipAction.CampaignBoss, "campaign2 30", 20, "CampaignBattle.campaign2.Standard.20")]
    public void BattlesLieWithinReach(DefeatTipAction action, string parameter, int reached, string? link)
    {
        _campaign.On(nameof(ICampaignProgression.GetLastLocationIndexReached), _ => reached);
        Assert.Equal(link, LinkOf(action, parameter));
    }

    [Fact]
    public void ShardsAreSoughtForWhoLacksLeast()
    {
        // The purse is left empty, so the whole cost is missing. far lacks 3 shards, near 1 shard
        // and 2 orbs: the plain sums are equal, yet near has to win.
        void AddHero(string id, int shards, int legendaryOrbs) => _units.Add(Fake<IUnitModel>.New().On("get_Id", _ => id).On(
            nameof(IUnitModel.GetUnitProgressionChangeCosts),
            _ => new List<ResourceAmount> { new(ResourceCategory.Shards, id, shards), new(ResourceCategory.heroAscensionOrbLegendary, "orb", legendaryOrbs) }).Object);
        AddHero("far", 3, 0);
        AddHero("near", 1, 2);
        AddHero("nowhere", 0, 300);
        // nowhere has just one place, without attempts, so it offers no battle to go to. The
        // others get index 7 before 6, so that taking the first place would give the wrong link.
        _places.On(nameof(IWhereToFindUtil.GetLocationsForRewardId), arguments => arguments[0] is "nowhere"
            ? new List<CampaignBattleRewardLocation> { new() { IsReached = true } }
            : [.. new[] { 7, 6 }.Select(index => new CampaignBattleRewardLocation { CampaignId = (string)arguments[0]!, IsReached = true, HasAttempts = true, LocationIndex = index })]);
        // The next battle has just been lost, perhaps.
        _campaign.On(nameof(ICampaignProgression.HasWonLocation), arguments => (int)arguments[0]! < 7);
        Assert.Equal("CampaignBattle.near.Standard.6", LinkOf(DefeatTipAction.CharacterShards));
    }

    [Fact]
    public void OnlyHeroesWhoMayFightAreNamed()
    {
        foreach (string id in new[] { "a", "b", "c" })
        {
            _units.Add(Fake<IUnitModel>.New().On("get_Id", _ => id).On(nameof(IUnitModel.GetProperties), _ => new UnitProperties { FactionId = "of" + id }).Object);
        }
        // The answer does not look at the hero, so a, b and c are equally improvable and the
        // restrictions alone decide between them.
        _badges.On(nameof(IImprovementCalculator.GetForUnitUpgrade), arguments => ImprovementState.Green(arguments[1] is 5));
        List<string>? required = null;
        // The lambda reads required when it is called, so the assignment further down changes the
        // answer without another On.
        _campaign.On(nameof(ICampaignProgression.GetBattleRestrictions), _ => new CampaignBattleRestrictions { RequiredFactions = ["ofb"], RequiredUnits = required })
            .On(nameof(ICampaignProgression.GetBattleInfo), _ => new CampaignBattleInfo { DeployableUnitAmount = 1 });
        Assert.Equal("HeroDetails.b", LinkOf(DefeatTipAction.CharacterUpgrade));
        // With one place to fill, the required unit takes it, although c is not of the required
        // faction.
        required = ["c"];
        Assert.Equal("HeroDetails.c", LinkOf(DefeatTipAction.CharacterUpgrade));
    }

    [Fact]
    public void DevelopersSeeAllTipsInTurn()
    {
        _features.On(nameof(IFeatureUnlocker.IsFeatureToggleEnabled), arguments => arguments[0] is FeatureToggle.ShowAllDefeatTips);
        string[] ids = ["a", "b", "c", "d"];
        // Battle 1 has only tip a configured, so b, c and d can appear only through the toggle.
        // The util must be the same for the three calls, because it remembers where the last one
        // stopped: three tips, then the remaining one, then from the start again.
        var tips = Create(ids.ToDictionary(id => id, id => new DefeatTipDto { Text = id, Action = "None" }), [.. ids.Select((id, i) => For($"{i + 1}", id))]);
        Assert.Equal(["abc", "d", "abc"], Enumerable.Range(0, 3).Select(_ => string.Concat(tips.GetDefeatTips(At(1)).Select(tip => tip.Text))));
    }
}
