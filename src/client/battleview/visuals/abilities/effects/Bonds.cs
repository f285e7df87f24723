/*
 * Visuals for many unit effects, most of them thin classes that tie effect types to a shared base
 * and take its behaviour unchanged. The others override single stages of an effect: received,
 * activated, deactivated or lost. Some keep state between those stages, such as a glow to remove,
 * a hit handler to take off again or the time of the last sign. Two derive from
 * AdditionalHitsVisuals and play further damage messages instead.
 */
using System.Collections;
using Art;
using Engine;
using KalnBattle;

namespace KalnClient;

// What somebody gets or loses: the thing tells from whom. What stays to be seen is told by the signs of its state

/// <summary>Seen when it counts: as he leaves the dry bushes.</summary>
[Shows(EffectType.DesertStrider_ExtraMovement)]
public sealed class DesertStriderEffectVisuals : StyledEffectVisuals
{
    protected override IEnumerator DeactivateEffectInternal()
    {
        // The pattern turns away a missing unit as well as a disposed one, so the calls below have
        // a live view.
        if (TargetUnit is not { IsDisposed: false } unit) yield break;
        this.ShowAt(unit, "dust", Element, 1.3f);
        AbilitySigns.Show(Views, unit, "camel", Element);
    }
}

/// <summary>
/// Differs from the overwatch effect below in that it keeps no time of its last use; the pose named
/// here is the same.
/// </summary>
[Shows(EffectType.GuardianOrganism_DamageReduction)]
public sealed class GuardianOrganismVisuals() : PosingEffectVisuals("OverwatchPosition");
/// <summary>A shot at whoever comes into sight. Some watch in a way of their own.</summary>
[Shows(EffectType.Overwatch_AutoAttack)]
public sealed class WatchingVisuals : StyledPassiveVisuals
{
    /// <summary>
    /// The unit's abilities choose the sign. FiringPosition is asked first and gives "sandbags",
    /// then InescapableDeath gives "reaper". A missing unit or one with neither yields null, and
    /// the base sign is used.
    /// </summary>
    protected override string Sign => OverwatchEffectVisuals.SignOf(Caster) ?? base.Sign;
}
[Shows(EffectType.Overwatch_AutoAttack)]
public sealed class OverwatchEffectVisuals() : PosingEffectVisuals("OverwatchPosition")
{
    /// <summary>
    /// Seconds after a deactivation within which a new activation counts as being ready again.
    /// </summary>
    private const float JustShot = 4;
    /// <summary>
    /// The lowest value puts the last use far in the past, so the first activation shows no sign.
    /// </summary>
    private float _spentAt = float.MinValue;

    protected override IEnumerator DeactivateEffectInternal()
    {
        // Noted for ActivateEffectInternal, which measures from here.
        _spentAt = Clock.Now;
        return base.DeactivateEffectInternal();
    }

    /// <summary>Whoever is ready again after a shot has an ability to thank for it.</summary>
    protected override IEnumerator ActivateEffectInternal()
    {
        // Spent at 20 and activated again at 22, the gap is 2 and the sign appears; at 25 the gap
        // is 5 and it does not. The lower bound rules out a clock that has gone back.
        if (Clock.Now - _spentAt is >= 0 and < JustShot) AbilitySigns.Show(Views, TargetUnit, SignOf(TargetUnit), Element.Steel, 0.8f);
        return base.ActivateEffectInternal();
    }

    /// <summary>What keeps somebody on watch after a shot, if anything does.</summary>
    internal static string? SignOf(AUnitView? unit) =>
        unit!.IsNullOrDisposed() ? null : unit!.GetAbility(TriggeredAbilityType.FiringPosition) != null ? "sandbags" : unit.GetAbility(TriggeredAbilityType.InescapableDeath) != null ? "reaper" : null;
}

/// <summary>Whoever is bound, and to whom.</summary>
[Shows(EffectType.Lifewards_BondEffect)]
public sealed class LifewardsBondEffectVisuals : StyledEffectVisuals
{
    protected override IEnumerator ReceiveEffectInternal()
    {
        // The base visuals are played to their end before the bond is drawn.
        yield return base.ReceiveEffectInternal();
        ShowBond();
    }
}

/// <summary>The barrel glows until it has fired.</summary>
[Shows(EffectType.PlasmaCannon_Visual)]
public sealed class PlasmaCannonEffectVisuals : StyledEffectVisuals
{
    /// <summary>
    /// Held from receiving to losing the effect, so that the same glow can be taken away again.
    /// </summary>
    private SceneObject? _glow;

    protected override IEnumerator ReceiveEffectInternal()
    {
        // Receiving the effect again while the glow exists adds no second one. The base visuals
        // are not played here, so the glow stands in their place.
        _glow ??= Utils.Effects.Instantiate.InstantiateEffectOn(AbilityArt.LastingEffect("aura", Element, 0.3f), TargetActor, UnitViewPivotPoint.WeaponTip);
        yield break;
    }

    protected override IEnumerator LoseEffectInternal()
    {
        Utils.Effects.Fade.FadeOutAndDestroy(_glow);
        // Cleared so that a later receipt of the effect can light the barrel anew.
        _glow = null;
        yield break;
    }
}

/// <summary>It strikes with its heavy weapon as long as it has this.</summary>
[Shows(EffectType.Skullsmasher_StunEffect)]
public sealed class SkullsmasherStunEffectVisuals : StyledEffectVisuals
{
    protected override IEnumerator ReceiveEffectInternal()
    {
        // Must be paired with the call in LoseEffectInternal, or the unit would keep its special
        // weapon after the effect has gone.
        TargetUnit?.UseUseSpecialWeapon(true);
        return base.ReceiveEffectInternal();
    }

    protected override IEnumerator LoseEffectInternal()
    {
        TargetUnit?.UseUseSpecialWeapon(false);
        return base.LoseEffectInternal();
    }
}

/// <summary>Its plates are seen to hold at each hit.</summary>
[Shows(EffectType.ReinforcedHiveNode_ExtraArmor)]
public sealed class ReinforcedHiveNodeEffectVisuals : StyledEffectVisuals
{
    private const float BetweenSigns = 1.5f;
    /// <summary>
    /// One interval before zero, so a hit at the very start still shows the sign.
    /// </summary>
    private float _shownAt = -BetweenSigns;

    protected override IEnumerator ActivateEffectInternal()
    {
        // Hits are listened to from activation to deactivation. Both calls have to name the same
        // method, or the handler would stay on the unit.
        TargetUnit?.RegisterOnHit(ShowPlates);
        yield break;
    }

    protected override IEnumerator DeactivateEffectInternal()
    {
        TargetUnit?.DeregisterOnHit(ShowPlates);
        yield break;
    }

    private void ShowPlates(AUnitView unit, Vector3? from)
    {
        // The ward answers each hit, while the "hive" sign below is held back to one in 1.5 s.
        // Hits at 5.0, 5.5 and 6.6 give three wards and two signs.
        this.ShowAt(unit, "ward", Element, 0.8f);
        if (Clock.Now - _shownAt is >= 0 and < BetweenSigns) return;
        _shownAt = Clock.Now;
        this.ShowThingAt(unit, "hive", Element, 0.6f);
    }
}

/// <summary>More shots of a second barrel.</summary>
[Shows(EffectType.CyclicPulseBlaster_AdditionalHits)]
public sealed class CyclicPulseBlasterEffectVisuals : AdditionalHitsVisuals
{
    protected override IEnumerator Hit(List<GroupMessage> damage)
    {
        // Shots in the air. The callbacks lower it as shots finish, and the method ends when it is
        // back at zero.
        var flying = 0;
        foreach (var hit in damage)
        {
            // Skips messages that have already been executed, and the remaining shots once the
            // shooter is gone. This is checked per shot because time passes between them.
            if (hit.WasExecuted || TargetUnit!.IsNullOrDisposed()) continue;
            // Raised before the spawn, so that a shot finishing at once cannot bring the count
            // below zero.
            flying++;
            Utils.Effects.Projectiles.SpawnProjectile(AbilityArt.Projectile(Element.Energy), TargetUnit, hit, true, new() { StartingPivot = UnitViewPivotPoint.WeaponTip2 }, onFinish: () => flying--);
            yield return Utils.Flow.Wait.WaitForSeconds(Pause);
        }
        // Shots leave 0.1 s apart without waiting for each other, so the last ones are still
        // flying when the loop ends. With nothing fired this passes straight through.
        yield return Utils.Flow.Wait.WaitWhile(() => flying > 0);
    }
}

/// <summary>What the blow carried bursts in the wound.</summary>
[Shows(EffectType.ExplosiveMaladies_ExtraRangedAttack, EffectType.ExplosiveMaladies_ExtraMeleeAttack)]
public sealed class ExplosiveMaladiesEffectVisuals : AdditionalHitsVisuals
{
    /// <summary>
    /// The cloud is placed after the unit is idle and before the first strike. The tile comes from
    /// the first message, which is there because the base calls Hit with a filled list.
    /// </summary>
    protected override IEnumerator Hit(List<GroupMessage> damage) => HitWhenIdle(damage, Element.Toxic, () => this.ShowAt(Utils.Board.Tiles.Get(damage[0]), "cloud", Element.Toxic));
}

[Shows(EffectType.BeaconOfRage_FriendlyExtraDamage, EffectType.BeaconOfRage_ExtraDamage)]
public sealed class BeaconOfRage_FriendlyExtraDamageVisuals : StyledEffectVisuals;
[Shows(EffectType.CamoCloak_DmgReduction)]
public sealed class CamoCloakEffectVisuals : StyledEffectVisuals;
[Shows(EffectType.Doom_extraDmg)]
public sealed class DoomEffectVisual : StyledEffectVisuals;

/// <summary>Seen again whenever it counts.</summary>
[Shows(EffectType.HammerOfWrath_ConditionalDamage)]
public sealed class HammerOfWrath_ConditionalDamageEffectVisuals : StyledEffectVisuals
{
    /// <summary>
    /// Replays the receiving visuals at activation, so a change to those changes both moments.
    /// </summary>
    protected override IEnumerator ActivateEffectInternal() => ReceiveEffectInternal();
}

[Shows(EffectType.HatefulAssault_ExtraDmg)]
public sealed class HatefulAssault_ExtraDamageEffectVisuals : StyledEffectVisuals;
/// <summary>
/// Both effect types share this class, and nothing here tells them apart.
/// </summary>
[Shows(EffectType.ImpossibleForm_Visual, EffectType.ImpossibleForm)]
public sealed class ImpossibleFormEffectVisuals : StyledEffectVisuals;
[Shows(EffectType.LionHelm_ExtraDmg)]
public sealed class LionHelmEffectVisuals : StyledEffectVisuals;
/// <summary>
/// The tainted variant looks the same apart from what the base derives from the effect itself.
/// </summary>
[Shows(EffectType.Medivark_Revive, EffectType.TaintedMedivark_Revive)]
public sealed class MedivarkVisuals : StyledEffectVisuals;
[Shows(EffectType.Neuroparasite)]
public sealed class NeuroparasiteEffectVisuals : StyledEffectVisuals;
[Shows(EffectType.Nightshroud_DmgReduction)]
public sealed class NightshroudEffectVisuals : StyledEffectVisuals;
[Shows(EffectType.PsychicFortress_DmgReduction)]
public sealed class PsychicFortressEffectVisuals : StyledEffectVisuals;
[Shows(EffectType.PsychicStalk_VisualEffect)]
public sealed class PsychicStalkEffectVisual : StyledEffectVisuals;
[Shows(EffectType.RelentlessMarch_Effect)]
public sealed class RelentlessMarchEffectVisuals : StyledEffectVisuals;
[Shows(EffectType.RitesOfBattle_ExtraDmgBasic, EffectType.RitesOfBattle_ExtraDmgDominion)]
public sealed class RitesOfBattleEffectVisuals : StyledEffectVisuals;
[Shows(EffectType.Spotter_ExtraDmg_Effect)]
public sealed class SpotterEffectVisuals : StyledEffectVisuals;
[Shows(EffectType.StructuralAnalyser_Visual)]
public sealed class StructuralAnalyserVisualEffectVisuals : StyledEffectVisuals;
[Shows(EffectType.Synapse_Effect)]
public sealed class SynapseEffectVisuals : StyledEffectVisuals;
[Shows(EffectType.UnstoppableFerocity_ExtraHit)]
public sealed class UnstoppableFerocityEffectVisuals : StyledEffectVisuals;
[Shows(EffectType.ZudedoRuDava_MaxOutDamage)]
public sealed class ZudedoRuDavaEffectVisuals : StyledEffectVisuals;
