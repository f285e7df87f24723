/*
 * Presents a hero with title, rarity, class, stars, abilities and traits, and then has the hero
 * join. Build lays out the labels and pools once, and Show fills them from the unit, calls
 * Present, and only then runs the command, unless the run is fake.
 */
using Engine;
using KalnBattle;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<KalnUnlockUnitScreen> unlockUnit => field ??= Create<KalnUnlockUnitScreen>();
}

/// <summary>Introduces a new hero, who joins the player as the screen opens.</summary>
public sealed class KalnUnlockUnitScreen : ABaseKalnUnitScreen
{
    private const float AbilitySize = 112;

    private TextLabel _title = null!, _description = null!, _rarity = null!, _class = null!;
    private UnitStarsAndLaurels _stars = null!;
    private WidgetList<AbilityWidget> _abilities = null!;
    private WidgetList<TraitWidget> _traits = null!;

    /// <param name="isFake">Whether the screen is only a demonstration, and no hero joins.</param>
    public void Show(IUnitModel unit, bool isFake = false)
    {
        Begin(unit);
        var rarity = unit.GetRarity() ?? UnitRarity.Common;
        SayIfThere(_title, KalnLocalization.Units.UnitTitleTerm(unit.Id));
        SayIfThere(_description, KalnLocalization.Units.UnitDescriptionTerm(unit.Id));
        _rarity.Say(KalnLocalization.Units.ColouredRarityNameTerm(rarity));
        var kind = unit.GetProperties().Class;
        // The class is shown only if it has a bonus text; the label is filled either way, but
        // stays hidden without one.
        _class.SceneObject.SetActive(KalnLocalization.Units.ClassBonus(kind) != null);
        _class.Say(KalnLocalization.Units.ClassNameTerm(kind));
        _stars.Show(unit.GetCurrentStarLevel());
        foreach (var ability in (ReadOnlySpan<KalnMeta.UnitAbility>)[unit.GetPrimaryAbility(), unit.GetSecondaryAbility()])
        {
            var shown = ability;
            // An ability without an Id is left out, so the row may hold fewer than two.
            if (shown.Id != null) _abilities.Add().ShowUnlocked(shown.Id, shown.IsActive, rarity, anchor => ShowAbilityTooltip(anchor, shown), unit.IsReleasable());
        }
        // A hero without traits gives an empty list, which is also passed whole to IsPlayerFacing,
        // so that a trait can be judged together with the others.
        var traits = unit.GetProperties().Traits ?? [];
        foreach (var trait in traits)
            if (StaticBattleRules.Trait.IsPlayerFacing(trait, traits)) _traits.Add().Show(unit, trait, showFrame: true);
        // Further abilities share the row of the traits and come after them.
        foreach (var ability in unit.GetFurtherAbilities()) _traits.Add().Show(unit, ability);
        Present("UI/NewHero_Title", rarity, () => SoundPlayer.Instance?.OnHeroUnlock());
        // Joining uses the same command as gaining a star or a rarity. It comes last, so all that
        // is shown describes the hero as passed in.
        if (!isFake) ViewCommandExecutor.EvolveUnit(unit.Id);
    }

    /// <summary>
    /// The order of creation is the order in the column: title, rarity and class, stars,
    /// description, abilities, traits.
    /// </summary>
    protected override void Build()
    {
        _title = Text("", "heading.center", Body).In("gold").Rim();
        var kinds = Row(Body, 24);
        kinds.ChildAlignment = Align.MiddleCenter;
        _rarity = Text("", "body", kinds).Rim();
        _class = Text("", "body", kinds).Rim();
        _stars = UnitStarsAndLaurels.Create(Body);
        _description = Text("", "body.center", Body);
        var row = Row(Body, 20);
        row.ChildAlignment = Align.MiddleCenter;
        _abilities = new(this, row, AbilitySize, AbilitySize);
        var traits = Row(Body, 12);
        traits.ChildAlignment = Align.MiddleCenter;
        _traits = new(this, traits);
    }
}
