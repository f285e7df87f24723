/*
 * Plays the choice before a live match as a player would, on pages that a test world draws. A test
 * starts a PvpPage in a named state, replaces single answers of the progression where the case
 * needs it, and brings up the popup through Open. It then taps buttons, lets the world run on, and
 * reads what flyouts say through Told. Replaced answers are set before Open, so the popup is built
 * with them. The leaderboard and redemption tests stay on the page itself and open no popup.
 */
using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient.Tests;

public sealed class LiveMatchChoiceTests : IDisposable
{
    /// <summary>
    /// xUnit makes a new instance for each test case, so each has a world of its own, which Dispose
    /// takes down before the next one.
    /// </summary>
    private readonly World _world = new(new(540, 960));

    public void Dispose() => _world.Dispose();

    /// <summary>Not every rarity is allowed, and not everybody can fight at it.</summary>
    [Theory, InlineData(UnitRarity.Rare, ""), InlineData(UnitRarity.Epic, "UI/SyncPvp_BPP_Flyout_Rarity_notEnoughCharacters"), InlineData(UnitRarity.Legendary, "UI/SyncPvp_BPP_Flyout_Rarity_notInThisEvent")]
    public void ARarityIsOnlyForWhoHasHeroesForIt(UnitRarity rarity, string told)
    {
        PvpPage page = new();
        var menus = page.Begin("Live matches");
        // Epic is allowed in the event but heroes suffice for Rare, so the three rows lie below,
        // between and above the two limits. A null is no answer of its own: GetPreviousRarityBid
        // gets it too and is still expected to return the rarity just tapped.
        page.MadeUp.Answer<ISyncPvpProgression>((asked, _) => asked switch { nameof(ISyncPvpProgression.GetHighestRarityAllowed) => UnitRarity.Epic, nameof(ISyncPvpProgression.GetHighestRarityEligible) => UnitRarity.Rare, _ => null });
        Open(page);
        // Buttons are found by the name of the rarity, and the last of them is taken where several
        // bear it.
        Taps.Buttons($"{rarity}").Last().Clicked.Send();
        _world.Wait(0.3f);
        // A refused tap must leave no bid behind. Common stands in for a missing bid here, so that
        // a taken and a refused rarity fit the same comparison.
        Assert.Equal((told, told == "" ? rarity : UnitRarity.Common), (Told, menus.Player.SyncPvpProgression.GetPreviousRarityBid() ?? UnitRarity.Common));
        // Who is too weak for the one that holds is locked.
        var heroes = menus.SyncPvpBattlePreviewPopup.Get()!.GetInChildren<HeroWidget>();
        // Both sides keep the order of the widgets, so a lock on a wrong hero fails as well as one
        // that is missing.
        Assert.Equal(heroes.Where(it => it.UnitModel!.IsLocked()), heroes.Where(it => it.LockedVisuals.ActiveSelf));
        // The taken row is Rare, where some hero has to be too weak. Without this the comparison
        // above would also hold for two empty lists.
        Assert.Equal(told == "", heroes.Any(it => it.LockedVisuals.ActiveSelf));
    }

    [Fact]
    public void ARarityIsNothingForWhoHasTooFewHeroesOfAnyFactionThatFights()
    {
        PvpPage page = new();
        page.Begin("Live matches of factions");
        // Uncommon is within the highest eligible rarity, so that limit alone would let the tap
        // pass. The empty list of factions is what makes it fail, with the same words as for too
        // few heroes.
        page.MadeUp.Answer<ISyncPvpProgression>((asked, _) => asked switch { nameof(ISyncPvpProgression.GetAllowedFactions) => new List<SyncPvpEventFactionDto>(), nameof(ISyncPvpProgression.GetHighestRarityEligible) => UnitRarity.Uncommon, _ => null });
        Open(page);
        Taps.Buttons($"{UnitRarity.Uncommon}").Last().Clicked.Send();
        _world.Wait(0.3f);
        Assert.Equal("UI/SyncPvp_BPP_Flyout_Rarity_notEnoughCharacters", Told);
    }

    /// <summary>It was chosen in an earlier event.</summary>
    [Fact]
    public void ARarityThatIsTooMuchByNowSaysWhy()
    {
        PvpPage page = new();
        page.Begin("Live matches");
        // The remembered bid of Rare lies above Common, the highest one the heroes suffice for.
        // Tapping the rarity that is already chosen must still explain itself.
        page.MadeUp.Answer<ISyncPvpProgression>((asked, _) => asked switch { nameof(ISyncPvpProgression.GetPreviousRarityBid) => UnitRarity.Rare, nameof(ISyncPvpProgression.GetHighestRarityEligible) => UnitRarity.Common, _ => null });
        Open(page);
        Taps.Buttons($"{UnitRarity.Rare}").Last().Clicked.Send();
        _world.Wait(0.3f);
        Assert.Equal("UI/SyncPvp_BPP_Flyout_Rarity_notEnoughCharacters", Told);
    }

    /// <summary>Whichever faction wins in practice, it wins no stars.</summary>
    [Theory, InlineData(SyncPvpMatchType.Ranked, true), InlineData(SyncPvpMatchType.Unranked, false)]
    public void OnlyWhatCountsPromisesStars(SyncPvpMatchType type, bool promises)
    {
        PvpPage page = new();
        page.Begin("Live matches of factions");
        // The type is passed on to the command, and it is the one thing in which the two rows
        // differ before the rules are opened.
        Open(page, type);
        Taps.Buttons("MatchTitle").Last().Clicked.Send();
        _world.Wait();
        // Labels that are switched off are left out, since a hidden promise of stars would
        // otherwise count as shown.
        var terms = SceneObject.FindAll<Localize>().Where(it => it.ActiveAndEnabled).Select(it => it.Term).ToHashSet();
        // This title is expected for both types. It proves that the explanation is open, so that
        // missing star terms in the unranked row mean something.
        Assert.Contains("UI/SyncPvp_BPP_RulesetExplanation_Addendum_FactionWar_Title", terms);
        Assert.Equal((promises, promises), (terms.Contains("UI/SyncPvP_SelectFaction_ExtraPoints"), terms.Contains("UI/SyncPvP_SelectFaction_Tooltip_Description")));
        // Those who are lent say so.
        var heroes = SceneObject.FindAll<SyncPvpFactionWidget>().SelectMany(it => it.GetInChildren<HeroWidget>()).ToList();
        var own = page.MadeUp.Menus.Player.UnitProgression.GetUnlockedUnits().Select(it => it.Id).ToHashSet();
        // The marker has to be on exactly those heroes whose id is not among the unlocked units,
        // in the same order.
        Assert.Equal(heroes.Where(it => !own.Contains(it.UnitModel!.Id)), heroes.Where(it => it.BorrowedMarker.ActiveSelf));
        // At least one hero must be lent, or the line above could pass by comparing nothing with
        // nothing.
        Assert.Contains(heroes, it => it.BorrowedMarker.ActiveSelf);
    }

    /// <summary>What places bring is no secret before the first match, but nobody can reach a chest any more after the last one.</summary>
    [Theory, InlineData("Live matches", true), InlineData("Live matches, over", false)]
    public void WhoeverHasNoPlaceYetIsLedToWhatPlacesBring(string state, bool isLed)
    {
        new PvpPage().Begin(state);
        _world.Wait(0.3f);
        // The chest is recognised by its sprite, so the name, kind and size asked for here must
        // match those the widget uses. An image that is there but not enabled does not count.
        Assert.Equal(isLed, SceneObject.FindAll<LeaderboardPositionWidget>().Any(it => it.GetInChildren<Image>().Any(image => image.ActiveAndEnabled && image.Sprite == Art.ThingArt.Get("gift", "rare", 256))));
    }

    /// <summary>
    /// Joins the terms of the flyouts that are visible now. It is empty when none is, and two at
    /// once give both terms with a space between, which fails a comparison with one.
    /// </summary>
    private static string Told => string.Join(' ', SceneObject.FindAll<PoolableFlyout>().Where(it => it.ActiveAndEnabled).Select(it => it.Text.Term));

    /// <summary>
    /// Prepares the matches before the command runs, then waits so that the popup is there when it
    /// is returned. Ranked is the default, as most of these tests do not depend on the type.
    /// </summary>
    private SyncPvpBattlePreviewPopup Open(PvpPage page, SyncPvpMatchType type = SyncPvpMatchType.Ranked)
    {
        var menus = page.MadeUp.Menus;
        page.PrepareMatches();
        new ShowSyncPvpBattlePreviewPopupCommand(menus).Execute("", ignoreBattleVersion: false, type);
        _world.Wait();
        return menus.SyncPvpBattlePreviewPopup.Get()!;
    }

    [Fact]
    public void TheSecondOfTwoQuickTapsPaysForNoMatch()
    {
        var player = new PvpPage().Begin("Points to win back").Player;
        // This short wait puts the first tap right after the page has appeared, where it must cost
        // nothing. After the longer wait below the same tap has to pay.
        _world.Wait(0.2f);
        var gems = player.resourceProgression.GetResourceAmount(ResourceType.gems);
        Assert.False(IsPaidByATap());
        _world.Wait();
        Assert.True(IsPaidByATap());

        // Compares with the gems counted before the first tap, so it tells whether anything has
        // been paid since then, not just by this tap.
        bool IsPaidByATap()
        {
            // The tap goes through the event router at the button's place on the screen instead of
            // calling the button, so whatever holds back input takes part. Single fails unless
            // exactly one such button is active.
            EventRouter.TapAt(SceneObject.FindAll<SyncPvpRedemptionGemsButton>().Single(it => it.ActiveAndEnabled).RectTransform.OnScreen().Center);
            return player.resourceProgression.GetResourceAmount(ResourceType.gems) < gems;
        }
    }

    [Fact]
    public void ALiveMatchBeginsWithAsManyHeroesAsItNeeds()
    {
        PvpPage page = new();
        var menus = page.Begin("Live matches");
        var popup = Open(page);
        var heroes = popup.GetInChildren<HeroWidget>();
        // Those who fought last are proposed.
        Assert.Equal("5/5", popup.HeroesToBringText.Text);
        // The line-up of the last match is the first five widgets. The taps below rely on this:
        // hero 0 is chosen and hero 5 is not.
        Assert.Equal([0, 1, 2, 3, 4], Enumerable.Range(0, heroes.Length).Where(it => heroes[it].SelectionMarker.ActiveSelf));
        // A sixth hero is refused and the count stays at 5/5. Once hero 0 is taken out the same
        // tap succeeds, as the step from 4/5 to 5/5 shows.
        Assert.Equal(("UI/SyncPvp_BPP_Flyout_Character_TooMany", "5/5"), Tap(Of(5)));
        Assert.Equal(("", "4/5"), Tap(Of(0)));
        Assert.Equal(("UI/StartBattleButton_MinUnitsNotReached_Flyout", "4/5"), Tap(popup.StartButton));
        Assert.Equal(("", "5/5"), Tap(Of(5)));
        var tokens = menus.Player.SyncPvpProgression.GetStaminaProgression()!;
        // Spends all there are, so that a full line-up is held back by the tokens and by nothing
        // else.
        tokens.Spend(tokens.GetCurrentAmount());
        Assert.Equal(("UI/SyncPvp_BattleButton_OutOfBattleTokens_Flyout", "5/5"), Tap(popup.StartButton));
        Assert.Equal(("", "0/5"), Tap(popup.ClearUnitsButton));
        // Neither refused start may have closed the popup.
        Assert.False(popup.IsHidden());
        // With an empty stored line-up the popup must open at 0/5 and not fill its places by
        // itself.
        menus.Player.UnitProgression.SetBattleLineupLocally(UnitsDto.SYNC_PVP_LINEUP_KEY, []);
        menus.viewCommandExecutor.ShowSyncPvpBattlePreviewPopup("", ignoreBattleVersion: false);
        Assert.Equal("0/5", popup.HeroesToBringText.Text);

        Button Of(int hero) => heroes[hero].GetInChildren<Button>()[0];

        (string Told, string Count) Tap(Button button)
        {
            // The long wait lets the flyout of the tap before disappear. Told reads all that are
            // visible, so an old one would be taken for the answer to this tap.
            _world.Wait(6);
            button.Clicked.Send();
            _world.Wait(0.3f);
            return (Told, popup.HeroesToBringText.Text);
        }
    }
}
