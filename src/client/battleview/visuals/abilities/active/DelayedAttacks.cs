/*
 * Shows the delayed strikes of abilities, one class for each triggered type named in its
 * attribute. A class either gives its base a single Move, or overrides Show and passes its own
 * timing to inherited moves such as Salvo or Bombard. Where one move is not enough, Show gathers
 * hits and tiles from the messages first and then yields the moves in turn, so that each ends
 * before the next begins.
 */
using System.Collections;
using Art;
using Engine.Views;
using KalnBattle;

namespace KalnClient;

// What goes off a turn after it was aimed

/// <summary>Light from the sky, also where nobody stands any more.</summary>
[Shows(TriggeredAbilityType.AnnihilatorBeam_Attack)]
public sealed class AnnihilatorBeam_AttackVisuals() : DelayedAbilityVisuals(Move.Beam);

/// <summary>Rockets of a craft that nobody sees.</summary>
[Shows(TriggeredAbilityType.ValkyrieStrike_Attack)]
public sealed class ValkyrieStrike_AttackVisuals : DelayedAbilityVisuals
{
    /// <summary>
    /// Goes to Bombard, where RadBombardment passes its delay from tile to tile.
    /// </summary>
    [FromView] public float RocketStaggerDelay = 0.1f;
    protected override IEnumerator Show() => Bombard(RocketStaggerDelay);
}

/// <summary>
/// Has no timing of its own: Seek, inherited from the base, does it all.
/// </summary>
[Shows(TriggeredAbilityType.SeekerMissileFrequencyLock_Attack)]
public sealed class SeekerMissileFrequencyLock_AttackVisuals : DelayedAbilityVisuals
{
    protected override IEnumerator Show() => Seek();
}

/// <summary>
/// The aiming itself is shown by TargetingProtocolsVisuals; here only the shots follow, 0.15 apart.
/// </summary>
[Shows(TriggeredAbilityType.TargetingProtocols_Attack)]
public sealed class TargetingProtocols_AttackVisuals : DelayedAbilityVisuals
{
    [FromView] public float DelayBetweenShots = 0.15f;
    protected override IEnumerator Show() => Salvo(DelayBetweenShots);
}

[Shows(TriggeredAbilityType.GazeOfOstrevan_Attack)]
public sealed class GazeOfOstrevan_AttackVisuals() : DelayedAbilityVisuals(Move.Beam);

/// <summary>Two rails side by side. Whoever moved away is missed, and sees it.</summary>
[Shows(TriggeredAbilityType.HeavyRailRifle_Attack)]
public sealed class HeavyRailRifle_AttackVisuals : DelayedAbilityVisuals
{
    /// <summary>Whom it misses is told there, without a blow.</summary>
    protected override GroupMessage GetMainGroup() => RootGroup.GetGroupMessage(GroupType.Ability_AtomicGroup) ?? RootGroup;
    /// <summary>
    /// If nobody is hit, the base may find no target. Then the unit that the messages name as
    /// spared takes its place, so that the miss has a direction.
    /// </summary>
    public override IBoardElementView? GetInitialTarget() => base.GetInitialTarget() ?? Utils.Stream.Info.GetUnit(TagKey.Damage_Safe_Target_Unit_Id);
    /// <summary>
    /// One hit is enough for the real shot. The miss needs a unit, and so depends on the fallback
    /// in GetInitialTarget.
    /// </summary>
    protected override IEnumerator Show() => HitTargets.Count > 0 ? Shot(isDouble: true) : Miss((GetInitialTarget() as UnitView)!, isDouble: true);
}

/// <summary>All guns, there and back over everything in sight.</summary>
[Shows(TriggeredAbilityType.GunnersKillOnSight_Attack)]
public sealed class GunnersKillOnSight_AttackVisuals : DelayedAbilityVisuals
{
    [FromView] public float ArcTime = 0.6f;
    protected override IEnumerator Show() => Rake(ArcTime, returns: true);
}

[Shows(TriggeredAbilityType.NeedsMorePokka_Attack)]
public sealed class NeedsMorePokka_AttackVisuals : DelayedAbilityVisuals
{
    /// <summary>
    /// A fifth of the delay in TargetingProtocols, so the shots follow each other much faster.
    /// </summary>
    private const float Pause = 0.03f;
    protected override string Pose => "LoadingIdle";
    protected override IEnumerator Show() => Salvo(Pause);
}

/// <summary>Straight through all who stand on the way.</summary>
[Shows(TriggeredAbilityType.HereWeCome_Attack)]
public sealed class HereWeCome_AttackVisuals : DelayedAbilityVisuals
{
    protected override bool RunsFirst => true;
    protected override string Pose => "ChargeIdle";
    protected override IEnumerator Show() => Pass();
}

/// <summary>One shot, and all around it are pounded.</summary>
[Shows(TriggeredAbilityType.PoundThemToDust_Attack)]
public sealed class PoundThemToDust_AttackVisuals : DelayedAbilityVisuals
{
    protected override IEnumerator Show()
    {
        // A hit may yield no tile, and such nulls must go before a centre is sought.
        var shelled = Utils.Board.Tiles.GetTilesFromMessages(HitTargets).FindAll(tile => tile != null);
        // The one shell goes to the tile nearest the middle of all that are hit. Without tiles
        // there is no throw, but the hits below are still played.
        if (shelled.Count > 0) yield return Throw(Utils.Board.Tiles.GetTileClosestToCenter(shelled));
        // A delay of 0 leaves no pause from tile to tile, so all are pounded together once the
        // shell has landed.
        yield return Bombard(0);
    }
}

/// <summary>One swing there, and one back: each strikes half of them.</summary>
[Shows(TriggeredAbilityType.OverwhelmingWrath_Attack)]
public sealed class OverwhelmingWrath_AttackVisuals : DelayedAbilityVisuals
{
    private const float Time = 0.3f, Pause = 0.1f;
    protected override string Pose => "AbilityIdle";

    protected override IEnumerator Show()
    {
        // Chance divides the hits, not their place: a unit on the left may fall to either swing.
        var (there, back) = Utils.Stream.Messages.GetRandomMessages(0.5f, [.. HitTargets.Where(IsLeft)]);
        yield return Swing(there, Time);
        yield return Utils.Flow.Wait.WaitForSeconds(Pause);
        yield return Swing(back, Time, leftToRight: false);
    }
}

[Shows(TriggeredAbilityType.TheLantern_Attack)]
public sealed class TheLantern_AttackVisuals() : DelayedAbilityVisuals(Move.Beam)
{
    protected override string Pose => "LoadingIdle";
}

/// <summary>Out of the ground, ring by ring.</summary>
[Shows(TriggeredAbilityType.TheWailingDoomStrikes_DelayedAttack)]
public sealed class TheWailingDoomStrikes_DelayedAttackVisuals : DelayedAbilityVisuals
{
    /// <summary>
    /// Seconds after each ring, also after the last: three rings take 0.36.
    /// </summary>
    private const float TileDelay = 0.12f;
    protected override string Pose => "Strikes";

    protected override IEnumerator Show()
    {
        var rings = Utils.Stream.Messages.GroupByDistanceTo(HitTargets.Where(IsLeft), Caster);
        // A lookup gives an empty sequence for an unknown distance, so a ring without missed tiles
        // needs no check below. The dictionary of hits does need its default.
        var missed = GetMissed().ToLookup(tile => Utils.Board.Geometry.GetDistance(tile, Caster));
        Crash(Caster, 0.9f);
        // Hits at distances 1 and 3 and missed tiles at 2 and 3 give the rings 1, 2, 3: Union
        // drops the double 3, and Order starts nearest the caster.
        foreach (var distance in rings.Messages.Keys.Union(missed.Select(ring => ring.Key)).Order())
        {
            foreach (var target in rings.Messages.GetValueOrDefault(distance, [])) Strike((GroupMessage)target, "crash", 0.7f);
            foreach (var tile in missed[distance]) ShowAt(tile, "burst", 0.7f);
            yield return Utils.Flow.Wait.WaitForSeconds(TileDelay);
        }
    }
}

[Shows(TriggeredAbilityType.TheWailingDoomSweeps_DelayedAttack)]
public sealed class TheWailingDoomSweeps_DelayedAttackVisuals : DelayedAbilityVisuals
{
    protected override string Pose => "Sweeps";
    protected override IEnumerator Show() => Sweep(alsoThroughAir: true);
}

[Shows(TriggeredAbilityType.TheWrathOfUlveshUnleashed_Attack)]
public sealed class TheWrathOfUlveshUnleashed_AttackVisuals : DelayedAbilityVisuals
{
    protected override string Pose => "Unleashed";

    /// <summary>
    /// The spared get their ward before the wave starts, so that it is seen to protect them.
    /// </summary>
    protected override IEnumerator Show()
    {
        // Info steps at any depth name the spared by unit or by tile. A tile counts only if a unit
        // stands on it.
        var info = RootGroup.GetStepMessagesRecursively(step => step.Type == StepType.Info);
        // Some places protect whoever stands there.
        foreach (var spared in Utils.Stream.Info.GetUnitList(info, TagKey.Damage_Safe_Target_Unit_Id)
            .Concat(Utils.Stream.Info.GetTileList(info, TagKey.Damage_Safe_Target_Tile_Id).Where(tile => tile.HasUnitId()).Select(tile => tile.GetUnit(Views))))
            this.ShowAt(spared, "ward", Element.Plasma, 0.8f);
        yield return Wave(Caster);
        // Comes after the wave has ended, and is not waited for.
        Push();
    }
}
