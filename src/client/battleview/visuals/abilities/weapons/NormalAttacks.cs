/*
 * Plays normal attacks that need more than the usual visuals, and extra attacks that an ability
 * grants. SpecialNormalAttackVisuals keeps the flow of its base class and adds a mark through
 * ShowMark, which its subclasses replace or extend; some change no more than the Thing.
 * ExtraAttackVisuals is a passive visual instead: its Show turns the caster and then plays the
 * normal attack on the hit targets. Both regard a distance of up to 1 as melee.
 */
#nullable disable annotations // anyone who takes part may be missing
using System.Collections;
using Art;
using Engine.Views;
using KalnBattle;

namespace KalnClient;

/// <summary>Attacks of single units that do more than the usual one: with the unit's own weapon, and all whom they reach are struck in turn.</summary>
[Shows(
    ActiveAbilityType.NormalAttack, ActiveAbilityType.RandomAttack, ActiveAbilityType.ParthianArrowAttack, ActiveAbilityType.OptimizedGait_NormalAttack, ActiveAbilityType.TovrenHalsk_NormalAttack,
    ActiveAbilityType.BlisteringAssault_NormalAttack, ActiveAbilityType.FeederTendrils_NormalAttack, ActiveAbilityType.TemplarInitiateNormalAttack)]
public class SpecialNormalAttackVisuals : Brem_NormalAttackVisuals
{
    protected override bool StrikesInnerGroups => true;

    /// <summary>
    /// The weapon found by the base class wins. The fallback is worked out only if that is null: at
    /// distance 1 it is a melee weapon, at distance 2 a ranged one.
    /// </summary>
    protected override WeaponVisualConfig PickWeapon() =>
        base.PickWeapon() ?? GetFallbackWeaponVisualConfig(isMelee: Utils.Board.Geometry.GetDistance(Caster, GetInitialTarget()) <= 1);

    protected override IEnumerator OptionalActionsAfterRotation()
    {
        // It strikes when the clip lets go.
        if (HitTargets.Count > 0) ShowMark();
        // Makes the method an iterator without adding a wait: the mark appears and the attack goes
        // on at once.
        yield break;
    }

    /// <summary>Small, since it is seen turn after turn.</summary>
    protected virtual void ShowMark() => ShowStroke(PlaceOf(HitTargets[0]), size: 0.7f);
}

public sealed class AncientFuryNormalAttackVisuals : SpecialNormalAttackVisuals
{
    protected override string Thing => "rocket";
}

[Shows(ActiveAbilityType.Shotsquall_NormalAttack)]
public sealed class ShotsquallNormalAttackVisuals : SpecialNormalAttackVisuals
{
    protected override string Thing => "shell";
}

[Shows(ActiveAbilityType.RighteousRepugnance_NormalAttack)]
public sealed class RighteousRepugnanceNormalAttackVisuals : SpecialNormalAttackVisuals
{
    protected override string Thing => "flail";
    /// <summary>
    /// Drawn around the caster, so it doesn't read HitTargets. It is still shown only when somebody
    /// was hit, because the caller checks that.
    /// </summary>
    protected override void ShowMark() => ShowThing(Caster, Gesture.Round, 0.7f);
}

/// <summary>There and back again.</summary>
public sealed class ProperKilly_NormalAttackVisuals : SpecialNormalAttackVisuals
{
    protected override string Thing => "saw";
    protected override void ShowMark() => ShowThing(Caster, Gesture.Round, 0.7f);
}

public sealed class Phantyx_NormalAttackVisuals : SpecialNormalAttackVisuals
{
    protected override string Thing => "claw";
}

/// <summary>The shock leaps on from the first to the others.</summary>
public sealed class ElectroShock_NormalAttackVisuals : SpecialNormalAttackVisuals
{
    protected override Element? Own => Element.Energy;

    protected override void ShowMark()
    {
        base.ShowMark();
        // Index 0 is there because ShowMark is called only with at least one hit target.
        var from = PlaceOf(HitTargets[0]);
        foreach (var target in HitTargets)
        {
            // Leaves out targets without a place and those that share the first one's. With
            // targets on places A, A and B, a single shine goes from A to B.
            if (PlaceOf(target) is { } place && place != from) Shine(StyledVisualsExtensions.MiddleOf(from), place, 1);
        }
    }
}

/// <summary>Brings its drone, or attacks like everybody else.</summary>
public sealed class RK36SniperDroneSquadAttackVisuals : StyledAbilityVisuals
{
    protected override string Thing => "drone";
    /// <summary>
    /// Show does no more than start the arrival; the attack itself is not played here.
    /// </summary>
    protected override IEnumerator Show() => Summon(Arrival.FromFar);
}

/// <summary>A knife, and gone again.</summary>
public sealed class HitAndRunVisuals : StyledAbilityVisuals
{
    protected override string SoundName => "slash";
    protected override string Thing => "sword";
    protected override IEnumerator Show() => Blow();
}

/// <summary>One more attack with the unit's own weapon.</summary>
[Shows(TriggeredAbilityType.MartialApotheosis, TriggeredAbilityType.MomentShackle_Attack)]
public class ExtraAttackVisuals : StyledPassiveVisuals
{
    /// <summary>
    /// Has to be written out, because the constructor below removes the implicit one, and
    /// subclasses without arguments depend on it.
    /// </summary>
    public ExtraAttackVisuals() { }
    protected ExtraAttackVisuals(Element own, string thing) : base(own, thing) { }

    /// <summary>
    /// Show plays the caster's normal attack, so the visuals for it are requested here. A subclass
    /// that overrides Config has to include this option again.
    /// </summary>
    protected override AbilityVisualsConfig Config => new(AbilityVisualsOption.NeedsNormalAttackVisuals);

    protected override IEnumerator Show()
    {
        // Leaves before the caster turns, and protects the access to the first target below.
        if (HitTargets.Count == 0) yield break;
        yield return Utils.Actions.Rotate.WaitForCasterRotationTowardsInitialTarget();
        // Read from the Info step of the first target and then used for the attack on all of them.
        var profile = Utils.Actions.Attack.GetAttackDamageProfile(HitTargets[0].GetStepMessage(StepType.Info));
        yield return Utils.Actions.Attack.PlayCasterNormalAttackVisuals(
            HitTargets, profile, isMelee: Utils.Board.Geometry.GetDistance(Caster, GetInitialTarget()) <= 1, isSpecial: false);
    }
}

/// <summary>After whoever wants to leave.</summary>
[Shows(TriggeredAbilityType.HatefulAssault_ExtraAttack)]
public sealed class HatefulAssaultAttackVisuals() : ExtraAttackVisuals(Element.Blood, "axe");
