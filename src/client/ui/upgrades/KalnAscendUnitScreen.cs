/*
 * Shows a unit's step to its next rarity as a preview that awaits confirmation, as a step already
 * taken, or as a fake one. Show notes the old rarity, then wraps the unit in a previewing model or
 * evolves it at once, and fills the widgets made in Build from the result. The two flags it stores
 * tell HandleOnContinueTapped whether evolving is still to be done.
 */
using Engine;
using KalnBattle;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<KalnAscendUnitScreen> ascendUnit => field ??= Create<KalnAscendUnitScreen>();
}

/// <summary>Celebrates that a hero or machine has reached the next rarity, with its stronger abilities, its new feature and its new highest level.</summary>
public sealed class KalnAscendUnitScreen : ABaseKalnUnitScreen
{
    private TextLabel _oldRarity = null!, _newRarity = null!, _power = null!, _maxXpLevel = null!;
    private WidgetList<AbilityGain> _abilities = null!;
    private Button _undo = null!;
    private bool _isFake, _allowUndo;

    /// <param name="allowUndo">Whether the player still has to confirm and pay. Until then the screen only previews the new rarity.</param>
    /// <param name="fakeNewRarity">The rarity to show in a fake celebration, which changes nothing.</param>
    public void Show(IUnitModel unit, bool allowUndo, bool isFake, UnitRarity? fakeNewRarity = null)
    {
        (_isFake, _allowUndo) = (isFake, allowUndo);
        // Read before the unit is wrapped or evolved, because the later GetRarity call has to give
        // the new rarity; a unit without one counts as Common.
        var oldRarity = unit.GetRarity() ?? UnitRarity.Common;
        // The wrapper puts the unit at its next progression level for display, so evolving can
        // wait until the player continues.
        if (allowUndo) unit = new UnitModelWithOverride(unit, unit.GetNextProgressionLevel(), Units);
        else if (!isFake) ViewCommandExecutor.EvolveUnit(unit.Id);
        Begin(unit);
        // In a fake run without allowUndo the unit stays as it was, so only fakeNewRarity can make
        // the two rarities differ.
        var (newRarity, level) = (fakeNewRarity ?? unit.GetRarity() ?? UnitRarity.Common, unit.GetCurrentProgressionLevel());
        _oldRarity.Say(KalnLocalization.Units.ColouredRarityNameTerm(oldRarity));
        _newRarity.Say(KalnLocalization.Units.ColouredRarityNameTerm(newRarity)).Pop(0.5f, 2.4f);
        _power.Text = Numbers.Write(unit.GetPower());
        // The level is the one the unit now reports, so Percent compares it with the level below;
        // an ability without an Id gets no row.
        foreach (var ability in (ReadOnlySpan<KalnMeta.UnitAbility>)[unit.GetPrimaryAbility(), unit.GetSecondaryAbility()])
            if (ability.Id != null) _abilities.Add().Show(unit, ability, newRarity, AbilityGain.Percent(Units, unit, level), ShowAbilityTooltip, unit.GetConfigOf(ability)?.AbilityState.Level);
        ShowFeature(unit, level, newRarity);
        _maxXpLevel.SceneObject.SetActive(!unit.IsMachineOfWar());
        _maxXpLevel.Say(KalnLocalization.Ui.AscendUnitScreen_MaxXpLevelIncrease, unit.GetXp().MaxLevel, unit.Id);
        _undo.SceneObject.SetActive(allowUndo);
        Continue.GetOrAddComponent<ChosenFirst>().Enabled = allowUndo;
        Present(
            unit.IsMachineOfWar() ? "UI/HeroEvolveScreen_MoWAscendsTitle" : "UI/HeroEvolveScreen_HeroAscendsTitle", newRarity, () => SoundPlayer.Instance?.OnHeroAscend(),
            KalnLocalization.Ui.AscendUnitScreen_UnitName, oldRarity);
    }

    protected override void HandleOnContinueTapped()
    {
        // Evolves only if Show left that open, and only while the screen is open, so a tap that
        // comes after closing does not evolve the unit again.
        if (_allowUndo && !_isFake && IsOpen) ViewCommandExecutor.EvolveUnit(Unit!.Id);
        base.HandleOnContinueTapped();
    }

    protected override void Build()
    {
        var rarities = Row(Body, 20);
        rarities.ChildAlignment = Align.MiddleCenter;
        _oldRarity = Text("", "heading", rarities).Rim();
        Sign("right", "gold", rarities, 44);
        _newRarity = Text("", "title", rarities).Rim();
        var power = Row(Body, 8);
        power.ChildAlignment = Align.MiddleCenter;
        Sign("power", "gold", power, 44);
        _power = Text("", "title", power).In("gold").Rim();
        power.Explain(KalnLocalization.Tooltips.HeroDetails_Power);
        rarities.Explain(KalnLocalization.Tooltips.HeroDetails_Rarity);
        _abilities = new(this, Stack(Body, 10));
        BuildFeature();
        _maxXpLevel = Text("", "body.center", Body);
        _undo = Act(KalnLocalization.Ui.Button_Cancel, "button", Body, HandleOnCloseTapped);
    }
}
