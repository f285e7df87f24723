using System.Collections;
using Art;
using Engine.Views;
using KalnBattle;

namespace KalnClient;

// What goes off a turn after it was aimed

/// <summary>Light from the sky, also where nobody stands any more.</summary>
public sealed class AnnihilatorBeam_AttackVisuals() : DelayedAbilityVisuals(Element.Plasma, "ray", Move.Beam);

/// <summary>Rockets of a craft that nobody sees.</summary>
public sealed class ValkyrieStrike_AttackVisuals() : DelayedAbilityVisuals(Element.Steel, "rocket")
{
    [FromView] public float RocketStaggerDelay = 0.1f;
    protected override IEnumerator Show() => Bombard(RocketStaggerDelay);
}

public sealed class SeekerMissileFrequencyLock_AttackVisuals() : DelayedAbilityVisuals(Element.Energy, "rocket")
{
    protected override IEnumerator Show() => Seek();
}

public sealed class TargetingProtocols_AttackVisuals() : DelayedAbilityVisuals(Element.Energy, "dart")
{
    [FromView] public float DelayBetweenShots = 0.15f;
    protected override IEnumerator Show() => Salvo(DelayBetweenShots);
}

public sealed class GazeOfOstrevan_AttackVisuals() : DelayedAbilityVisuals(Element.Psychic, move: Move.Beam);

/// <summary>Two rails side by side. Whoever moved away is missed, and sees it.</summary>
public sealed class HeavyRailRifle_AttackVisuals() : DelayedAbilityVisuals(Element.Plasma, "dart")
{
    /// <summary>Whom it misses is told there, without a blow.</summary>
    protected override GroupMessage GetMainGroup() => RootGroup.GetGroupMessage(GroupType.Ability_AtomicGroup) ?? RootGroup;
    public override IBoardElementView? GetInitialTarget() => base.GetInitialTarget() ?? Utils.Stream.Info.GetUnit(TagKey.Damage_Safe_Target_Unit_Id);
    protected override IEnumerator Show() => HitTargets.Count > 0 ? Shot(isDouble: true) : Miss((GetInitialTarget() as UnitView)!, isDouble: true);
}

/// <summary>All guns, there and back over everything in sight.</summary>
public sealed class GunnersKillOnSight_AttackVisuals() : DelayedAbilityVisuals(Element.Steel, "shell")
{
    [FromView] public float ArcTime = 0.6f;
    protected override IEnumerator Show() => Rake(ArcTime, returns: true);
}

public sealed class NeedsMorePokka_AttackVisuals() : DelayedAbilityVisuals(Element.Fire, "shell")
{
    private const float Pause = 0.03f;
    protected override string Pose => "LoadingIdle";
    protected override IEnumerator Show() => Salvo(Pause);
}

/// <summary>Straight through all who stand on the way.</summary>
public sealed class HereWeCome_AttackVisuals() : DelayedAbilityVisuals(Element.Nature, "ram")
{
    protected override bool RunsFirst => true;
    protected override string Pose => "ChargeIdle";
    protected override IEnumerator Show() => Pass();
}

/// <summary>One shot, and all around it are pounded.</summary>
public sealed class PoundThemToDust_AttackVisuals() : DelayedAbilityVisuals(Element.Fire, "hammer")
{
    protected override IEnumerator Show()
    {
        var shelled = Utils.Board.Tiles.GetTilesFromMessages(HitTargets).FindAll(tile => tile != null);
        if (shelled.Count > 0) yield return Throw(Utils.Board.Tiles.GetTileClosestToCenter(shelled));
        yield return Bombard(0);
    }
}

/// <summary>One swing there, and one back: each strikes half of them.</summary>
public sealed class OverwhelmingWrath_AttackVisuals() : DelayedAbilityVisuals(Element.Blood, "axe")
{
    private const float Time = 0.3f, Pause = 0.1f;
    protected override string Pose => "AbilityIdle";

    protected override IEnumerator Show()
    {
        var (there, back) = Utils.Stream.Messages.GetRandomMessages(0.5f, [.. HitTargets.Where(IsLeft)]);
        yield return Swing(there, Time);
        yield return Utils.Flow.Wait.WaitForSeconds(Pause);
        yield return Swing(back, Time, leftToRight: false);
    }
}

public sealed class TheLantern_AttackVisuals() : DelayedAbilityVisuals(Element.Holy, move: Move.Beam)
{
    protected override string Pose => "LoadingIdle";
}

/// <summary>Out of the ground, ring by ring.</summary>
public sealed class TheWailingDoomStrikes_DelayedAttackVisuals() : DelayedAbilityVisuals(Element.Blood, "wail")
{
    private const float TileDelay = 0.12f;
    protected override string Pose => "Strikes";

    protected override IEnumerator Show()
    {
        var rings = Utils.Stream.Messages.GroupByDistanceTo(HitTargets.Where(IsLeft), Caster);
        var missed = GetMissed().ToLookup(tile => Utils.Board.Geometry.GetDistance(tile, Caster));
        Crash(Caster, 0.9f);
        foreach (var distance in rings.Messages.Keys.Union(missed.Select(ring => ring.Key)).Order())
        {
            foreach (var target in rings.Messages.GetValueOrDefault(distance, [])) Strike((GroupMessage)target, "crash", 0.7f);
            foreach (var tile in missed[distance]) ShowAt(tile, "burst", 0.7f);
            yield return Utils.Flow.Wait.WaitForSeconds(TileDelay);
        }
    }
}

public sealed class TheWailingDoomSweeps_DelayedAttackVisuals() : DelayedAbilityVisuals(Element.Blood, "scythe")
{
    protected override string Pose => "Sweeps";
    protected override IEnumerator Show() => Sweep(alsoThroughAir: true);
}

public sealed class TheWrathOfUlveshUnleashed_AttackVisuals() : DelayedAbilityVisuals(Element.Fire, "flame")
{
    protected override string Pose => "Unleashed";

    protected override IEnumerator Show()
    {
        var info = RootGroup.GetStepMessagesRecursively(step => step.Type == StepType.Info);
        // Some places protect whoever stands there.
        foreach (var spared in Utils.Stream.Info.GetUnitList(info, TagKey.Damage_Safe_Target_Unit_Id)
            .Concat(Utils.Stream.Info.GetTileList(info, TagKey.Damage_Safe_Target_Tile_Id).Where(tile => tile.HasUnitId()).Select(tile => tile.GetUnit(Views))))
            this.ShowAt(spared, "ward", Element.Plasma, 0.8f);
        yield return Wave(Caster);
        Push();
    }
}
