/*
 * Connects effect types with the classes that show them, through the Shows attribute on each
 * class. A class without a body takes its whole behaviour from its base, so choosing the base is
 * the only decision made for it. The others change single steps, such as receiving, activating or
 * losing the effect, or single values that the base reads. Overrides that return a base coroutine
 * do their own work at the call, while those with a yield do it only when they are stepped.
 */
using System.Collections;
using Art;
using Engine;
using KalnBattle;
using KalnCore;

namespace KalnClient;

// Effects that need only a few lines, by name. All others have a file of their own.

[Shows(EffectType.AnnihilatorBeam_PendingAttack)]
public sealed class AnnihilatorBeam_EffectVisuals : DefaultTileEffectVisuals;

[Shows(EffectType.BattleTinkerer_ExtraDmg)]
public sealed class BattleTinkererEffectVisuals : WaningEffectVisuals;

/// <summary>
/// One class serves both types and doesn't ask which of them it has, so any difference in their
/// look has to come from the base.
/// </summary>
[Shows(EffectType.BeaconOfRage_FriendlyExtraDamage, EffectType.BeaconOfRage_ExtraDamage)]
public sealed class BeaconOfRage_FriendlyExtraDamageVisuals : StyledEffectVisuals;

[Shows(EffectType.Bleeding)]
public sealed class BleedingVisuals : StyledEffectVisuals;

[Shows(EffectType.CallGnawerSwarms_PendingSummon)]
public sealed class CallGnawerSwarms_PendingSpawn_EffectVisuals : DefaultTileEffectVisuals;

[Shows(EffectType.CamoCloak_DmgReduction)]
public sealed class CamoCloakEffectVisuals : WaningEffectVisuals;

/// <summary>Leaves cover the hidden unit and fall off when it loses the effect.</summary>
[Shows(EffectType.Camouflage_DmgReduction)]
public sealed class CamouflageVisuals() : WaningEffectVisuals("nature")
{
    protected override IEnumerator ReceiveEffectInternal()
    {
        // The check only reports. The base step follows even when there is no target.
        TellIfNobodyHides(nameof(ReceiveEffectInternal));
        return base.ReceiveEffectInternal();
    }

    protected override IEnumerator LoseEffectInternal()
    {
        TellIfNobodyHides(nameof(LoseEffectInternal));
        return base.LoseEffectInternal();
    }

    /// <summary>
    /// Runs for a unit that the effect leaves. The dust is shown first, while the unit is still as
    /// the base method finds it.
    /// </summary>
    protected override void Leave(UnitView unit)
    {
        this.ShowAt(unit, "dust", Element, 0.8f);
        base.Leave(unit);
    }

    /// <summary>
    /// Writes to the log at Info level and returns, so a missing target doesn't stop the effect.
    /// The step tells the two callers apart in the log.
    /// </summary>
    private void TellIfNobodyHides(string step)
    {
        if (TargetUnit == null) KalnViewLogger.Log($"Camouflage {step}, TargetUnit == null", LogTopic.BattleVisuals, LogLevel.Info);
    }
}

[Shows(EffectType.ConquerorImperative)]
public sealed class ConquerorImperativeEffectVisuals : GlowingEffectVisuals
{
    /// <summary>
    /// The only point in which this class differs from MightOfHeroesEffectVisuals and the other
    /// plain users of GlowingEffectVisuals.
    /// </summary>
    protected override bool Fades => true;
}

[Shows(EffectType.Contaminated)]
public sealed class ContaminatedVisuals : TrodGroundVisuals;

[Shows(EffectType.Darkness)]
public sealed class DarknessVisuals : TrodGroundVisuals;

[Shows(EffectType.Doom_extraDmg)]
public sealed class DoomEffectVisual : StyledEffectVisuals;

/// <summary>The provoked unit has a mark of its own. The line shows which unit it has to attack.</summary>
[Shows(EffectType.Duel_Taunt)]
public sealed class DuelTauntEffectVisuals : BindingEffectVisuals;

/// <summary>The unit is charged until an attacker has got the shock.</summary>
[Shows(EffectType.Electrified_CounterAttack)]
public sealed class ElectrifiedVisuals : WearingEffectVisuals
{
    protected override bool IsWornWhileActive => true;
    /// <summary>
    /// Uses the inherited glow as the thing that is worn, so taking it off again needs no code
    /// here.
    /// </summary>
    protected override SceneObject? PutOn(UnitView? unit) => Glow(unit);
}

/// <summary>The additional hits explode in the wound.</summary>
[Shows(EffectType.ExplosiveMaladies_ExtraRangedAttack, EffectType.ExplosiveMaladies_ExtraMeleeAttack)]
public sealed class ExplosiveMaladiesEffectVisuals : AdditionalHitsVisuals
{
    /// <summary>
    /// The cloud is passed as a callback, so its tile is looked up only when HitWhenIdle calls it.
    /// The tile comes from the first message alone, however many hits there are. The list must
    /// therefore hold at least one message at that time, as damage[0] throws on an empty one.
    /// </summary>
    protected override IEnumerator Hit(List<GroupMessage> damage) => HitWhenIdle(damage, Element.Toxic, () => this.ShowAt(Utils.Board.Tiles.Get(damage[0]), "cloud", Element.Toxic));
}

[Shows(EffectType.FearOfTheUnseen_TeleportingIn)]
public sealed class FearOfTheUnseenEffectVisuals : HalfThereEffectVisuals;

[Shows(EffectType.FearOfTheUnseen_Moving)]
public sealed class FearOfTheUnseenMovingEffectVisuals : UnseenWayEffectVisuals;

[Shows(EffectType.FightingRetreatHitReduction)]
public sealed class FightingRetreatEffectVisuals : DefaultUnitEffectVisuals;

[Shows(EffectType.Fire)]
public sealed class FireVisuals : TrodGroundVisuals;

[Shows(EffectType.FireRage_ExtraDmg)]
public sealed class FireRageVisuals : StyledEffectVisuals;

[Shows(EffectType.FuelledByFury_ExtraDamage)]
public sealed class FuelledByFuryDamageEffectVisuals : DefaultUnitEffectVisuals
{
    /// <summary>
    /// A higher level is shown by running the receive step again, with nothing that depends on the
    /// level itself.
    /// </summary>
    protected override IEnumerator OnEffectLevelIncreased() => ReceiveEffectInternal();
}

/// <summary>
/// This pending attack is shown with the unit base, while those of AnnihilatorBeam and
/// TargetingProtocols use the tile base.
/// </summary>
[Shows(EffectType.GazeOfOstrevan_PendingAttack)]
public sealed class GazeOfOstrevanPendingAttackEffectVisuals : DefaultUnitEffectVisuals;

[Shows(EffectType.GuardAttack)]
public sealed class GuardVisuals() : PosingEffectVisuals(GuardPositionAnimatorParameterName)
{
    /// <summary>
    /// The base constructor and the activation step have to name the same animator parameter. With
    /// two spellings the activation would set a parameter other than the one that holds the pose.
    /// </summary>
    internal const string GuardPositionAnimatorParameterName = "GuardPosition";

    /// <summary>The attack has changed the unit's pose, so it is set again.</summary>
    protected override IEnumerator ActivateEffectInternal()
    {
        // A unit can be gone by the time its attack is over, so it is checked first. The base
        // activation isn't called, so whatever it does is left out for this effect.
        if (!TargetUnit.IsNullOrDisposed()) TargetUnit.SetAnimatorParameter(GuardPositionAnimatorParameterName, true);
        yield break;
    }
}

/// <summary>
/// The string is the name of an animator parameter, as GuardVisuals shows by setting the same name
/// itself. The compiler can't check it, so it has to agree with the animator.
/// </summary>
[Shows(EffectType.GuardianOrganism_DamageReduction)]
public sealed class GuardianOrganismVisuals() : PosingEffectVisuals("OverwatchPosition");

[Shows(EffectType.GunnersKillOnSight_MarkedTile)]
public sealed class GunnerKillOnSight_MarkEffectVisuals : DefaultTileEffectVisuals;

/// <summary>The effect is shown again each time when it is used.</summary>
[Shows(EffectType.HammerOfWrath_ConditionalDamage)]
public sealed class HammerOfWrath_ConditionalDamageEffectVisuals : StyledEffectVisuals
{
    /// <summary>
    /// Replaces the base activation by the receive step, so anything added to ReceiveEffectInternal
    /// will also happen at each use.
    /// </summary>
    protected override IEnumerator ActivateEffectInternal() => ReceiveEffectInternal();
}

[Shows(EffectType.HatefulAssault_ExtraDmg)]
public sealed class HatefulAssault_ExtraDamageEffectVisuals : StyledEffectVisuals;

[Shows(EffectType.HeroicRage_ExtraDmg)]
public sealed class HeroicRageVisuals : StyledEffectVisuals;

[Shows(EffectType.Ice)]
public sealed class IceVisuals : TrodGroundVisuals;

/// <summary>
/// The visual type and the type of the effect proper lead to the same class, so both are shown in
/// the same way as far as this class decides.
/// </summary>
[Shows(EffectType.ImpossibleForm_Visual, EffectType.ImpossibleForm)]
public sealed class ImpossibleFormEffectVisuals : StyledEffectVisuals;

[Shows(EffectType.InspiringPresence_ExtraDmg)]
public sealed class InspiringPresenceEffectVisuals : WaningEffectVisuals;

[Shows(EffectType.LionHelm_ExtraDmg)]
public sealed class LionHelmEffectVisuals : StyledEffectVisuals;

[Shows(EffectType.LordOfTheHost_ExtraDamage)]
public sealed class LordOfTheHost_ExtraDamageEffectVisuals : StyledEffectVisuals;

[Shows(EffectType.MasterOfTheTutelaries)]
public sealed class MasterOfTheTutelariesEffectVisuals : DefaultUnitEffectVisuals;

[Shows(EffectType.Medivark_Revive, EffectType.TaintedMedivark_Revive)]
public sealed class MedivarkVisuals : GlowingEffectVisuals
{
    /// <summary>
    /// Set as in ConquerorImperativeEffectVisuals, and for both revive types alike.
    /// </summary>
    protected override bool Fades => true;
}

/// <summary>There are several effects at the same time, but only this one is shown.</summary>
[Shows(EffectType.MightOfHeroes_ExtraHits)]
public sealed class MightOfHeroesEffectVisuals : GlowingEffectVisuals;

[Shows(EffectType.NeedsMorePokka_PendingTarget)]
public sealed class NeedsMorePokka_EffectVisuals : DefaultTileEffectVisuals;

[Shows(EffectType.Neuroparasite)]
public sealed class NeuroparasiteEffectVisuals : StyledEffectVisuals;

[Shows(EffectType.Nightshroud_DmgReduction)]
public sealed class NightshroudEffectVisuals : StyledEffectVisuals;

[Shows(EffectType.PoundThemToDust_PendingTarget)]
public sealed class PoundThemToDust_PendingTargetEffectVisuals : DefaultTileEffectVisuals;

[Shows(EffectType.ProtectorImperative)]
public sealed class ProtectorImperativeEffectVisuals : DefaultUnitEffectVisuals;

[Shows(EffectType.PsychicFortress_DmgReduction)]
public sealed class PsychicFortressEffectVisuals : StyledEffectVisuals;

[Shows(EffectType.PsychicStalk_VisualEffect)]
public sealed class PsychicStalkEffectVisual : StyledEffectVisuals;

[Shows(EffectType.RelentlessMarch_Effect)]
public sealed class RelentlessMarchEffectVisuals : GlowingEffectVisuals;

[Shows(EffectType.RighteousFury_SurroundedExtraDamage)]
public sealed class RighteousFuryVisuals : StyledEffectVisuals;

[Shows(EffectType.RitesOfBattle_ExtraDmgBasic, EffectType.RitesOfBattle_ExtraDmgDominion)]
public sealed class RitesOfBattleEffectVisuals : StyledEffectVisuals;

[Shows(EffectType.RoyalFanfare_ExtraDmg)]
public sealed class RoyalFanfareEffectVisuals : WaningEffectVisuals;

[Shows(EffectType.SeekerMissileFrequencyLock_Aiming)]
public sealed class SeekerMissileFrequencyLockAimingEffectVisuals() : PosingEffectVisuals("Aiming");

[Shows(EffectType.SeekerMissileFrequencyLock_Target)]
public sealed class SeekerMissileFrequencyLockTargetEffectVisuals : DefaultUnitEffectVisuals;

/// <summary>
/// The pairs of types for the three SereneUnifier effects are alike: the effect and its _Visual
/// companion share a class, and each pair has its own.
/// </summary>
[Shows(EffectType.SereneUnifierSenseOfStone, EffectType.SereneUnifierSenseOfStone_Visual)]
public sealed class SereneUnifierSenseOfStoneEffectVisuals : DefaultUnitEffectVisuals;

[Shows(EffectType.SereneUnifierStormOfFire, EffectType.SereneUnifierStormOfFire_Visual)]
public sealed class SereneUnifierStormOfFireEffectVisuals : DefaultUnitEffectVisuals;

[Shows(EffectType.SereneUnifierZephyrsGrace, EffectType.SereneUnifierZephyrsGrace_Visual)]
public sealed class SereneUnifierZephyrsGraceEffectVisuals : DefaultUnitEffectVisuals;

[Shows(EffectType.SpiderWeb)]
public sealed class SpiderWebVisuals() : TrodGroundVisuals(1);

[Shows(EffectType.Spotter_ExtraDmg_Effect)]
public sealed class SpotterEffectVisuals : StyledEffectVisuals;

[Shows(EffectType.StructuralAnalyser_Visual)]
public sealed class StructuralAnalyserVisualEffectVisuals : GlowingEffectVisuals;

[Shows(EffectType.Synapse_Effect)]
public sealed class SynapseEffectVisuals : GlowingEffectVisuals;

[Shows(EffectType.TargetingProtocols_PendingAttack)]
public sealed class TargetingProtocols_EffectVisuals : DefaultTileEffectVisuals;

[Shows(EffectType.Taunted_OnlySpecificTargets)]
public sealed class TauntedVisuals : StyledEffectVisuals;

[Shows(EffectType.TeleportStrike_TeleportingIn)]
public sealed class TeleportStrikeEffectVisuals : HalfThereEffectVisuals
{
    /// <summary>
    /// Does the check at the call and then hands over to the base activation, whether or not a unit
    /// was found.
    /// </summary>
    protected override IEnumerator ActivateEffectInternal()
    {
        TellIfNobodyArrives(TargetUnit);
        return base.ActivateEffectInternal();
    }

    /// <summary>
    /// Static and internal because TeleportStrikeMovingEffectVisuals needs the same check but has
    /// another base class, so it can't inherit it.
    /// </summary>
    internal static void TellIfNobodyArrives(UnitView? unit)
    {
        // Logs an error and doesn't throw, so the callers go on to their base step with the null
        // target.
        if (unit == null) Log.Write(LogKind.Error, "No TargetUnit for Teleport Strike (Deep Strike) visuals: ");
    }
}

/// <summary>
/// The moving part of the strike. It shares the check with the arriving part, while the way itself
/// is shown by UnseenWayEffectVisuals.
/// </summary>
[Shows(EffectType.TeleportStrike_Moving)]
public sealed class TeleportStrikeMovingEffectVisuals : UnseenWayEffectVisuals
{
    protected override IEnumerator ActivateEffectInternal()
    {
        TeleportStrikeEffectVisuals.TellIfNobodyArrives(TargetUnit);
        return base.ActivateEffectInternal();
    }
}

[Shows(EffectType.TheWildHost_Tile)]
public sealed class TheWildHost_EffectVisuals : StyledEffectVisuals;

[Shows(EffectType.TunnelingHorror_PendingSummon)]
public sealed class TunnelingHorror_PendingSpawn_EffectVisuals : DefaultTileEffectVisuals;

[Shows(EffectType.UnstoppableFerocity_ExtraHit)]
public sealed class UnstoppableFerocityEffectVisuals : GlowingEffectVisuals;

[Shows(EffectType.Vines)]
public sealed class VinesVisuals : TrodGroundVisuals;

/// <summary>
/// Combines two things: the pose comes from the name given to the base constructor, and the light
/// from PutOn. The light is a lasting effect, so it stays on the weapon tip until it is taken off.
/// </summary>
[Shows(EffectType.WarConstruct_CounterAttack)]
public sealed class WarConstruct_CounterAttack_EffectVisuals() : PosingEffectVisuals("OverwatchPosition")
{
    /// <summary>Adds a light until the unit has struck back.</summary>
    protected override SceneObject? PutOn(UnitView? unit) => Utils.Effects.Instantiate.InstantiateEffectOn(AbilityArt.LastingEffect("blaze", Element.Energy, 0.3f), unit, UnitViewPivotPoint.WeaponTip);
}

/// <summary>Fires at an enemy who comes into sight. Some abilities have a symbol of their own for that.</summary>
[Shows(EffectType.Overwatch_AutoAttack)]
public sealed class WatchingVisuals : StyledPassiveVisuals
{
    /// <summary>
    /// SignOf can answer null for the caster, and then the inherited sign is used. The choice is
    /// made anew at each read, so it follows the present Caster.
    /// </summary>
    protected override string Sign => OverwatchEffectVisuals.SignOf(Caster) ?? base.Sign;
}

/// <summary>Shown when the effect protects the unit, not when the unit gets it.</summary>
[Shows(EffectType.Whiteout_ExtraBlockChance)]
public sealed class WhiteoutVisuals : GlowingEffectVisuals
{
    /// <summary>
    /// Belongs together with the two overrides below: what is worn appears at activation here and
    /// not when the effect is received.
    /// </summary>
    protected override bool IsWornWhileActive => true;
    /// <summary>
    /// Ends without a step, so receiving the effect shows nothing. The base's receive step is not
    /// lost, but run by ActivateEffectInternal.
    /// </summary>
    protected override IEnumerator ReceiveEffectInternal() { yield break; }

    protected override IEnumerator ActivateEffectInternal()
    {
        // The base activation comes before the glow, which is handed out only when the coroutine
        // is stepped again.
        yield return base.ActivateEffectInternal();
        // The word base matters: a call to this class's own ReceiveEffectInternal would reach the
        // empty override and show nothing.
        yield return base.ReceiveEffectInternal();
    }
}

[Shows(EffectType.ZudedoRuDava_MaxOutDamage)]
public sealed class ZudedoRuDavaEffectVisuals : StyledEffectVisuals;
