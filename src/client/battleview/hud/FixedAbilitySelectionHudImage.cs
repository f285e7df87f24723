using Engine;
using KalnBattle;

namespace KalnClient;

/// <summary>The button of a fixed ability, for explanations outside of battles.</summary>
public sealed class FixedAbilitySelectionHudImage : Behaviour
{
    public AbilitySelectionHudImage? AbilitySelectionHudImage;

    // The first of these three that is set is shown.
    public ActiveAbilityType? ActiveAbilityType;
    public TriggeredAbilityType? TriggeredAbilityType;
    public DamageProfileType? DamageProfileType;

    /// <summary>The piercing ratio in percent; null hides its bar.</summary>
    public int? PiercingRatio;

    protected override void OnEnabled()
    {
        if (AbilitySelectionHudImage == null) return;
        if (ActiveAbilityType is { } active) Show(Active(active), KalnVisuals.ActiveAbilitySprite(active));
        else if (TriggeredAbilityType is { } triggered)
            Show(new UnitAbility(triggered, new(1), new(), null), KalnVisuals.TriggeredAbilitySprite(triggered));
        else if (DamageProfileType is { } damage) Show(Active(KalnBattle.ActiveAbilityType.Brem_NormalAttack), KalnVisuals.NormalAttackSprite(damage));
    }

    protected override void OnDisabled() => AbilitySelectionHudImage?.Hide();

    private static UnitAbility Active(ActiveAbilityType type) => new(type, new(), new(1), new(), initialCooldown: 0, ammoCost: null);
    private void Show(IUnitAbility ability, Sprite? sprite) =>
        AbilitySelectionHudImage!.Show(ability, sprite, PiercingRatio, extraPiercing: 0, cooldown: 0, currentAmmo: 0);
}
