/*
 * Lets an undefeated boss leave the board in a way that suits his traits. WayOf picks the class,
 * and null stands for the ordinary walk. ExecuteInternal is the same for all: it shows the sign,
 * plays the sound, waits, hides the bars unless the way keeps them, and then hands over to Leave.
 * Fading runs beside the movement in its own coroutine, so the delays have to fit the length of
 * the move. The boss can be disposed during any wait, which is why he is checked again afterwards.
 */
using System.Collections;
using KalnBattle;
using KalnCore;

namespace KalnClient;

/// <summary>An undefeated boss leaves when the battle ends. Different kinds of bosses have different ways.</summary>
public abstract class AGuildBossRunAwayVisuals : StyledPassiveVisuals
{
    protected const float FadeTime = 0.3f;

    /// <summary>The ways for the traits of a boss, of which the first suitable one is used. All others walk.</summary>
    private static readonly (UnitTrait[] Kinds, Type Way)[] _ways =
    [
        ([UnitTrait.Flying], typeof(GuildBossRunAwayFlyVisuals)), ([UnitTrait.Chaos, UnitTrait.Daemon], typeof(GuildBossRunAwayWarpfireVisuals)),
        ([UnitTrait.Mechanical, UnitTrait.Vehicle], typeof(GuildBossRunAwayWalkTovrenHalskVisuals)), ([UnitTrait.Dominion], typeof(GuildBossRunAwayTeleportVisuals)),
        ([UnitTrait.Hulking], typeof(GuildBossRunAwayWalkChargeVisuals)),
    ];

    /// <summary>
    /// The large flying boss is appended because WayOf chooses him before it looks at the table.
    /// The table is searched from the top, so a small boss that is both Flying and Mechanical
    /// flies. GuildBossRunAwayWalkVisuals isn't listed; it carries the Shows attribute itself.
    /// </summary>
    internal static IEnumerable<Type> Ways => _ways.Select(it => it.Way).Append(typeof(GuildBossRunAwayFly_OstrevanVisuals));

    /// <summary>In seconds.</summary>
    protected virtual float DelayBeforeRunAway => 1;

    /// <summary>Whether the boss keeps his bars until he has nearly disappeared, which is the case on the ground.</summary>
    protected virtual bool KeepsBars => false;
    /// <summary>
    /// Replaces the inherited options instead of adding to them.
    /// </summary>
    protected override AbilityVisualsConfig Config => new(AbilityVisualsOption.DoesntWaitForAllIdleUnitsAfterExecution);

    /// <returns>Null for a boss that leaves in the usual way.</returns>
    internal static Type? WayOf(AUnitView boss) => boss.IsMultiTile && boss.Traits.Contains(UnitTrait.Flying)
        ? typeof(GuildBossRunAwayFly_OstrevanVisuals)
        : Array.Find(_ways, it => Array.Exists(it.Kinds, boss.Traits.Contains)).Way ?? (boss.IsMultiTile ? typeof(GuildBossRunAwayWalkChargeVisuals) : null);

    /// <summary>
    /// Sealed, so that a way can change only Leave, the delay and the bars, but not the order of
    /// these steps.
    /// </summary>
    protected sealed override IEnumerator ExecuteInternal()
    {
        ShowSign();
        Utils.Effects.Sound.PlaySfx(AbilityArt.Sound(Name, Element));
        yield return Utils.Flow.Wait.WaitForSeconds(DelayBeforeRunAway);
        if (Caster.IsNullOrDisposed()) yield break;
        if (!KeepsBars) Caster.HideHealthAndArmorBar(1);
        Caster.HideAllSelectionVisualizations();
        yield return Leave();
    }

    protected abstract IEnumerator Leave();

    /// <summary>
    /// Returns at once; the delay counts from this call. Call it before yielding the move that it
    /// should overlap.
    /// </summary>
    protected void Fade(float delay, float seconds = FadeTime) => Utils.Flow.Wait.StartManagedCoroutine(FadeLater(delay, seconds));

    private IEnumerator FadeLater(float delay, float seconds)
    {
        yield return Utils.Flow.Wait.WaitForSeconds(delay);
        if (!Caster.IsNullOrDisposed()) Caster.PlayFinalFade(null, seconds);
    }
}

public sealed class GuildBossRunAwayFlyVisuals : AGuildBossRunAwayVisuals
{
    private const float FlightTime = 1.5f, MaxBossScale = 3;

    protected override IEnumerator Leave()
    {
        Caster.PlayTimeline(UnitTimelines.Type.Generic2);
        ShowAt(Caster, "dust", 1.6f);
        Grow(MaxBossScale, FlightTime);
        return FlyAway(FlightTime, FadeTime);
    }
}

/// <summary>A large flying boss rises at his place and disappears above the clouds.</summary>
public sealed class GuildBossRunAwayFly_OstrevanVisuals : AGuildBossRunAwayVisuals
{
    private const float FlightTime = 1.5f, FlyHeight = 10, DelayBeforeFade = 0.5f, MaxBossScale = 3;

    protected override IEnumerator Leave()
    {
        Caster.PlayTimeline(UnitTimelines.Type.Generic2);
        Utils.Actions.Animate.SetAnimatorTrigger(Caster, "Retreat");
        ShowAt(Caster, "dust", 1.6f);
        Grow(MaxBossScale, FlightTime);
        // The fade runs from 0.5 to 0.8 seconds, so he is gone about halfway through the flight of
        // 1.5 seconds.
        Fade(DelayBeforeFade);
        return Utils.Actions.Move.MoveUnitViewVisuallyLinear(Caster, Caster.Position, Caster.Position + new Vector3(0, FlyHeight, 0), FlightTime);
    }
}

/// <summary>A portal opens in front of the boss, and closes when he has entered it.</summary>
public sealed class GuildBossRunAwayWarpfireVisuals : AGuildBossRunAwayVisuals
{
    private const float DelayBeforeWalking = 0.3f, MoveDuration = 0.2f, FadeDuration = 0.2f, MoveDistance = 2;

    protected override float DelayBeforeRunAway => 0;

    protected override IEnumerator Leave()
    {
        // The portal is always on the same diagonal, 2 along X and 2 along Z and so about 2.8
        // away, wherever the boss is facing. That is why he has to turn first.
        var target = Caster.Position + new Vector3(MoveDistance, 0, MoveDistance);
        var portal = Utils.Effects.Instantiate.InstantiateEffectAt(AbilityArt.Effect("warp", Element, 1.6f, 1), target);
        yield return Utils.Actions.Rotate.WaitForUnitRotation(Caster, target);
        yield return Utils.Flow.Wait.WaitForSeconds(DelayBeforeWalking);
        if (Caster.IsNullOrDisposed()) yield break;
        Utils.Actions.Animate.SetAnimatorParameter(Caster, "Move", true);
        // Started before the move is yielded. Both take 0.2 seconds, so he fades while he walks
        // in.
        Fade(0, FadeDuration);
        yield return Utils.Actions.Move.MoveUnitViewVisuallyLinear(Caster, Caster.Position, target, MoveDuration);
        yield return Utils.Flow.Wait.WaitForSeconds(FadeDuration);
        ShowAt(Caster, "ring", 1.5f);
        yield return Utils.Flow.Wait.WaitWhile(() => portal != null);
    }
}

/// <summary>The boss disappears in a column of light.</summary>
public sealed class GuildBossRunAwayTeleportVisuals : AGuildBossRunAwayVisuals
{
    private const float TeleportTime = 0.75f, EndDistance = 40, MaxBossScale = 2;

    protected override IEnumerator Leave()
    {
        ShowAt(Caster, "column", 1.6f);
        yield return Utils.Flow.Wait.WaitForSeconds(FadeTime);
        var start = Caster.Position;
        // Starts after 0.45 seconds and takes 0.3, so it ends together with the rise at 0.75.
        Fade(TeleportTime - FadeTime);
        Grow(MaxBossScale, TeleportTime);
        yield return Utils.Actions.Move.MoveUnitViewVisuallyLinear(Caster, start, start + new Vector3(0, EndDistance, 0), TeleportTime);
    }
}

/// <summary>The boss turns at his place and drives away from his enemies.</summary>
public sealed class GuildBossRunAwayWalkTovrenHalskVisuals : AGuildBossRunAwayVisuals
{
    private const float MoveDuration = 1.8f, WayOut = 12;

    protected override bool KeepsBars => true;

    protected override IEnumerator Leave()
    {
        var goal = FindWayOut();
        yield return Utils.Actions.Rotate.WaitForCasterRotationTowards(goal);
        if (Caster.IsNullOrDisposed()) yield break;
        Caster.HideHealthAndArmorBar(1);
        ShowAt(Caster, "dust", 1.6f);
        Caster.SetAnimatorParameter("Move", true);
        // Starts after 1.5 seconds, so that the fade of 0.3 ends just as the drive of 1.8 does.
        Fade(MoveDuration - FadeTime);
        yield return Utils.Actions.Move.MoveUnitViewVisuallyLinear(Caster, Caster.Position, goal, MoveDuration);
    }

    private Vector3 FindWayOut()
    {
        var enemies = Views.GetAllUnitViews().Where(unit => unit.IsFriend != Caster.IsFriend && !unit.IsDead()).Select(unit => unit.Position).ToArray();
        // Points from the average place of the living enemies to the boss, flattened to the
        // ground. With that average at (0, 0, 0) and the boss at (3, 0, 4) it is (0.6, 0, 0.8),
        // and the goal is (10.2, 0, 13.6). Without enemies, or if he stands exactly at their
        // centre, he leaves along Z.
        var away = enemies.Length == 0 ? Vector3.UnitZ : ((Caster.Position - enemies.Aggregate(Vector3.Zero, (sum, at) => sum + at) / enemies.Length) with { Y = 0 }).NormalizedOrZero();
        return Caster.Position + (away == default ? Vector3.UnitZ : away) * WayOut;
    }
}

/// <summary>The boss walks over free tiles to the edge of the board, or else to a corner. He disappears before he arrives.</summary>
[Shows(TriggeredAbilityType.GuildBossRunAway)]
public class GuildBossRunAwayWalkVisuals : AGuildBossRunAwayVisuals
{
    private const float StartFadeDistance = 3, InitialChargeTime = 0.4f, ChargeTime = 0.09f, LongestWalk = 4;

    protected override bool KeepsBars => true;
    protected virtual bool Charges => false;

    protected override IEnumerator Leave()
    {
        if (CasterUnit is not { IsDisposed: false } boss) yield break;
        var (tile, way) = (Utils.Board.Tiles.GetUnitTileEntity(boss), Charges ? "charge" : "walk");
        var path = Utils.Board.Paths.GetRandomFreePathAwayFromPlayer(tile, boss);
        // The fallback is tried if there is no free path. If that is empty too, the boss stays
        // where he is and keeps his bars, which are hidden only further down.
        if (path is not { Count: > 0 })
        {
            KalnViewLogger.Log($"Could not find run away ({way}) path for boss", LogLevel.Error);
            path = Utils.Board.Paths.GetFallbackPathToBorder(boss, tile);
        }
        if (path.Count == 0)
        {
            KalnViewLogger.Log($"Could not find run away ({way}) fallback path for boss", LogLevel.Error);
            yield break;
        }
        // isGone is set by the callback of the move and later by that of the fade. A walking boss
        // waits DelayBeforeRunAway once more here, so he starts after two seconds in all.
        var (goal, isGone) = (path[^1].FeetTiles[0].Position, false);
        // The boss takes his time before he walks.
        if (!Charges) yield return Utils.Flow.Wait.WaitForSeconds(DelayBeforeRunAway);
        if (boss.IsDisposed) yield break;
        ShowAt(boss, "dust", Charges ? 1.6f : 1.3f);
        // Turned towards the end of the path now, because a boss on a single tile has his rotation
        // blocked during the move.
        boss.LookAt(path[^1].FeetTiles);
        (boss.AllowMovementToOccupiedTiles, boss.BlockMovementRotation) = (true, !boss.IsMultiTile);
        if (Charges)
        {
            // The boss prepares his charge, and then runs.
            boss.SetAnimatorParameter("Charging", true);
            yield return Utils.Flow.Wait.WaitForSeconds(InitialChargeTime);
            if (boss.IsDisposed) yield break;
            boss.SetAnimatorParameter("ChargeMove", true);
            boss.SetMoveDuration(ChargeTime);
        }
        var wake = Charges ? Wake(boss) : default;
        // A charging boss already has his animator parameters set, so Move doesn't animate him.
        boss.Move(path, () => isGone = true, animate: !Charges);
        // Ends within 3 of the goal, so that the fade covers the last stretch, or when the move
        // has finished or the boss is disposed. The limit of 4 seconds keeps a stuck move from
        // holding up the end of the battle.
        for (var left = LongestWalk; left > 0 && !isGone && !boss.IsDisposed && Vector3.Distance(boss.Position, goal) >= StartFadeDistance; left -= BattleTime.DeltaTime) yield return null;
        // Comes before the check for disposal, so that the wake ends even if the boss is already
        // gone.
        EndWake(wake);
        if (boss.IsDisposed) yield break;
        if (Charges) boss.SetAnimatorParameter("Charging", false);
        boss.HideHealthAndArmorBar(1);
        if (isGone) yield break;
        boss.PlayFinalFade(() => isGone = true, FadeTime);
        yield return Utils.Flow.Wait.WaitWhile(() => !isGone);
    }
}

/// <summary>A large boss charges instead of walking.</summary>
public sealed class GuildBossRunAwayWalkChargeVisuals : GuildBossRunAwayWalkVisuals
{
    protected override bool Charges => true;
}
