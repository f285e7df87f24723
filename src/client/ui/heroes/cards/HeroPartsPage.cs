/*
 * Puts the widgets that show heroes and their resources on one screen, in many of their variants,
 * to compare them. HeroPartsPage opens the screen and has a control for the progression step of
 * one card. Choose hands that step to HeroPartsScreen, whose Fill builds the rows from the
 * player's own units. Small wrappers around a unit model override single answers, such as rank or
 * lock, so that states can be shown which the player's heroes don't have. Step must be set before
 * Fill runs.
 */
using Engine;
using KalnBattle;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    /// <summary>
    /// Created on first use and then kept, so the page's calls all reach the same menu and the Step
    /// stored in its screen.
    /// </summary>
    internal IMenu<HeroPartsScreen> heroParts => field ??= Create<HeroPartsScreen>();
}

/// <summary>All widgets with which screens show a hero.</summary>
internal sealed class HeroPartsPage : MenuPage
{
    public override string Name => "heroparts";
    protected override (string Name, Action<MenuSystems> Open)[] States => [("Parts", menus =>
    {
        // Has to come before Show: Step starts as null, and Fill passes it to HeroAtStep, which
        // reads it for the card.
        Choose(0);
        menus.heroParts.Get()!.Show();
    })];

    private int _step;

    protected override DebugElement[] Controls =>
    [
        new DebugNumber("Step of the last card's hero", 0, Content.Config.units.heroProgressionSteps.Count - 1, () => _step, step =>
        {
            // Choose only stores the step, so Refresh has to follow.
            Choose(step);
            MadeUp.Menus.heroParts.Get()!.Refresh();
        }) { Note = "Of all the stars and rarities that there are." },
    ];

    /// <summary>
    /// Keeps the control's index and the screen's Step in line. The index must lie between 0 and
    /// Count - 1; otherwise the lookup throws before either is assigned.
    /// </summary>
    private void Choose(int step) => (_step, MadeUp.Menus.heroParts.Get()!.Step) = (step, Content.Config.units.heroProgressionSteps[step]);
}

/// <inheritdoc cref="HeroPartsPage"/>
internal sealed class HeroPartsScreen : PageScreen
{
    private VerticalLayout _all = null!;

    /// <summary>The progress of the hero on the last card.</summary>
    internal HeroProgressionStepDto Step { get; set; } = null!;
    protected override string Title => "UI/Tabs_Heroes";
    protected override void Build() => _all = Stack(Scroll(Body, 4000), 14);

    protected override void Fill()
    {
        var units = Menus.Player.UnitProgression.GetAllUnitsForCollectionScreen();
        // The page needs an unlocked hero and a locked rare one. Find returns null when there is
        // none, and the rows below read both.
        var (own, missing) = (units.Find(unit => !unit.IsLocked())!, units.Find(unit => unit.IsLocked() && unit.GetRarity() == UnitRarity.Rare)!);
        var cards = Row(_all);
        WidgetList<WrappedHeroWidget> heroes = new(this, cards, 196, 244);
        // The first function of customGreenDot gives the state of the dot, the second whether its
        // number is shown.
        heroes.Add().Load(new() { unitModel = own, showUnlockProgressBar = true, showGreenDot = true, customGreenDot = new(() => ImprovementState.Green(2), () => true) });
        // Health is the maximum followed by what remains, so this bar is filled to 60 of 100.
        heroes.Add().Load(new() { unitModel = own, Health = (100, 60), IsSelectionVisible = true });
        heroes.Add().Load(new() { unitModel = own, Options = new(HideRank: false, ForceShowAsDead: true, ShowAsUnowned: true) });
        heroes.Add().Load(new() { unitModel = missing, showUnlockProgressBar = true });
        heroes.Add().Load(new() { unitModel = new HeroAtStep(own, Step) });
        WidgetList<WrappedHeroWidget> dots = new(this, Row(_all), 196, 244);
        // Yellow with a number, yellow without, and red without.
        foreach (var (level, isCounted) in (ReadOnlySpan<(ImprovementLevel, bool)>)[(ImprovementLevel.Yellow, true), (ImprovementLevel.Yellow, false), (ImprovementLevel.Red, false)])
            dots.Add().Load(new() { unitModel = own, showGreenDot = true, customGreenDot = new(() => new(level, 3), () => isCounted) });
        dots.Add().Load(new() { unitModel = new AnnouncedHero(missing), showUnlockProgressBar = true, showGreenDot = true });
        dots.Add().Load(new() { unitModel = new WaitingHero(missing), showUnlockProgressBar = true, showGreenDot = true });

        var badges = Row(_all);
        WidgetList<LaurelWidget> laurels = new(this, badges, 130, 140);
        // Goes through the enum itself, so that a new border type appears here without a change.
        foreach (var kind in Enum.GetValues<LaurelWidget.BorderType>())
        {
            var badge = laurels.Add();
            // Only this kind gets a bar; for the others null leaves it hidden, and OnFullyVisible
            // has nothing to move.
            var rising = kind == LaurelWidget.BorderType.LegendaryEventShard ? new ResourceWidget.Options.ProgressBar(12, 20, 4, Animated: true) : null;
            badge.Show(missing.Id, 12, kind, new(IsAmountVariable: kind == LaurelWidget.BorderType.Laurel, ShowAnimatedProgressBar: rising));
            // Called directly, because the badge doesn't travel to its place here. It must follow
            // Show, whose options it reads.
            badge.OnFullyVisible();
        }
        // Uses the overload with two amounts, which writes 3/10 and fills the bar to match.
        laurels.Add().Show(missing.Id, 3, 10, LaurelWidget.BorderType.Shard, new(ShowProgressBar: true));
        var alliance = Row(_all);
        WidgetList<GrandAllianceWidget> things = new(this, alliance, 130, 140);
        // Together with the next line this covers both special forms of the amount: "3/5" and
        // "+12".
        things.Add().Show(own.GetProperties().GrandAllianceId!, Rarity.Epic, 3, GrandAllianceWidget.BorderType.AbilityToken, new(SecondAmount: 5));
        things.Add().Show(own.GetProperties().GrandAllianceId!, Rarity.Legendary, 12, GrandAllianceWidget.BorderType.HeroAscensionOrb, new(IsAmountVariable: true));
        WidgetList<AbilityWidget> abilities = new(this, alliance, 130, 130);
        foreach (var ability in own.GetAbilities().Take(2)) abilities.Add().ShowUnlocked(ability.Id, ability.IsActive, new(4), UnitRarity.Rare, null, isReleased: true);
        foreach (var ability in missing.GetAbilities().Take(1)) abilities.Add().ShowLocked(ability.Id, true, UnitRarity.Common, null, isReleased: true);
        new WidgetList<FactionWidget>(this, alliance, 110, 110).Add().Show(own.GetProperties().FactionId);

        UnitStarsAndLaurels.Create(_all).Show(4);
        UnitStarsAndLaurels.Create(_all).Show(7);
        HeroShardsProgressBar.Create(_all, Menus.Player, ViewCommandExecutor).Show(missing);
        new WidgetList<UnitTraitsWidget>(this, _all).Add().Show(missing);
        WidgetList<UnitWeaponStatWidget> weapons = new(this, _all);
        // The index varies the bonuses: the first weapon gets 0 extra hits and 0 range, the second
        // 1 and -1. A unit without weapons leaves the list empty.
        foreach (var (i, weapon) in (own.GetStats().Weapons ?? []).Index()) weapons.Add().Show(weapon, StaticBattleRules.Damage.GetPiercingRatio(weapon.DamageProfile!, []), extraHits: i, extraPiercing: 20, extraRange: -i);
        UnitXpProgressBar.Create(_all).Show(own.GetXp().CurrentLevel, 40, 100);
        UnitXpProgressBar.Create(_all).ShowMax(own.GetXp().MaxLevel);
    }

    /// <summary>A hero for whom the player has all shards.</summary>
    private sealed class WaitingHero(IUnitModel hero) : AWrapperUnitModel(hero)
    {
        /// <summary>
        /// The lock itself isn't overridden. For a locked unit that is pending, HeroWidget fills
        /// the bar, writes the text for recruiting and lets the dot show a state.
        /// </summary>
        public override bool IsPendingUnlock() => true;
    }

    private sealed class HeroAtStep(IUnitModel hero, HeroProgressionStepDto step) : AWrapperUnitModel(hero)
    {
        /// <summary>
        /// HeroWidget turns this level into stars through StarLook: 4 gives four gold stars, 7
        /// gives two red ones.
        /// </summary>
        public override int GetCurrentStarLevel() => step.stars;
        public override int GetRank() => step.maxRank;
        public override UnitRarity? GetRarity() => step.rarity;
    }
}

/// <summary>A hero that is only announced.</summary>
internal sealed class AnnouncedHero(IUnitModel hero) : AWrapperUnitModel(hero)
{
    /// <summary>
    /// With this type HeroWidget shows the picture and name of an announced unit and leaves out the
    /// visuals of a locked one.
    /// </summary>
    public override UnitLockedType GetLockedType() => UnitLockedType.ComingSoon;
}
