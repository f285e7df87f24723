/*
 * Holds a unit in a waiting pose while its attack is pending and, for some attacks, adds a light.
 * One class serves all these effects: the effect type selects both the pose and the light, while
 * PosingEffectVisuals does the rest. A new effect has to be added to the attribute, and to the two
 * switches if the defaults don't suit it.
 */
using Art;
using Engine;
using KalnBattle;

namespace KalnClient;

/// <summary>A unit with a prepared attack keeps its pose until the attack comes or becomes impossible.</summary>
[Shows(
    EffectType.PrecisionShot_Aim, EffectType.NeedsMorePokka_PendingAttack, EffectType.HereWeCome_PendingAttack, EffectType.TheLantern_PendingAttack,
    EffectType.TheWailingDoomSweeps_PendingAttack, EffectType.TheWailingDoomStrikes_PendingAttack, EffectType.TheWrathOfUlveshUnleashed_PendingAttack,
    EffectType.OverwhelmingWrath_PendingAttack, EffectType.SolarAtomizer_PendingAttack)]
public sealed class PendingAttackVisuals() : PosingEffectVisuals("")
{
    /// <summary>
    /// Replaces the empty name given to the constructor, since the pose depends on the effect type.
    /// Types not listed, such as TheLantern_PendingAttack, get "LoadingIdle"; in PutOn, unlisted
    /// types get no light.
    /// </summary>
    protected override string Pose => EffectType switch
    {
        EffectType.PrecisionShot_Aim => "Aiming",
        EffectType.TheWailingDoomStrikes_PendingAttack => "Strikes", EffectType.TheWailingDoomSweeps_PendingAttack => "Sweeps", EffectType.TheWrathOfUlveshUnleashed_PendingAttack => "Unleashed",
        EffectType.HereWeCome_PendingAttack or EffectType.SolarAtomizer_PendingAttack => "ChargeIdle", EffectType.OverwhelmingWrath_PendingAttack => "AbilityIdle", _ => "LoadingIdle",
    };

    /// <summary>The light fades after the attack.</summary>
    protected override bool Fades => true;

    /// <summary>Adds a light to the weapon that will attack. For wrath it covers the whole body.</summary>
    protected override SceneObject? PutOn(UnitView? unit) => EffectType switch
    {
        EffectType.PrecisionShot_Aim => Light("blaze", Element.Energy, 0.3f, UnitViewPivotPoint.WeaponTip),
        EffectType.SolarAtomizer_PendingAttack => Light("aura", Element.Fire, 0.5f, UnitViewPivotPoint.Chest),
        EffectType.TheWailingDoomStrikes_PendingAttack or EffectType.TheWailingDoomSweeps_PendingAttack => Light("blaze", Element.Blood, 0.3f, UnitViewPivotPoint.WeaponTip),
        EffectType.TheWrathOfUlveshUnleashed_PendingAttack => Light("blaze", Element.Fire, 0.7f, UnitViewPivotPoint.Base), _ => null,
    };

    /// <summary>
    /// Attaches the light to the given point of TargetUnit, so it follows the unit's pose. The
    /// result may be null.
    /// </summary>
    private SceneObject? Light(string kind, Element element, float size, UnitViewPivotPoint at) => Utils.Effects.Instantiate.InstantiateEffectOn(AbilityArt.LastingEffect(kind, element, size), TargetUnit, at);
}
