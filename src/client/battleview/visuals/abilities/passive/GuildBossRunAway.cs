using System.Collections;
using KalnBattle;
using KalnCore;

namespace KalnClient;

/// <summary>A boss whom nobody has beaten leaves when the battle ends, each in the way of his kind.</summary>
[Shows(TriggeredAbilityType.GuildBossRunAway)]
public sealed class GuildBossRunAwayVisuals : StyledPassiveVisuals
{
    private const float DelayBeforeRunAway = 1, FadeTime = 0.3f, FadeInPortal = 0.2f, FlightTime = 1.5f, TeleportTime = 0.75f, EndDistance = 40, DriveTime = 1.8f, WayOut = 12, StartFadeDistance = 3, ChargeTime = 0.09f, MoveDistance = 2,
        DelayBeforeWalking = 0.3f, MoveDuration = 0.2f, LongestWalk = 4, SizeInFlight = 3, SizeInLight = 2;

    protected override AbilityVisualsConfig Config => new(AbilityVisualsOption.DoesntWaitForAllIdleUnitsAfterExecution);

    protected override IEnumerator ExecuteInternal()
    {
        ShowSign();
        Utils.Effects.Sound.PlaySfx(AbilityArt.Sound(Name, Element));
        yield return Utils.Flow.Wait.WaitForSeconds(DelayBeforeRunAway);
        if (Caster.IsNullOrDisposed()) yield break;
        Caster.HideHealthAndArmorBar(1);
        Caster.HideAllSelectionVisualizations();
        bool Is(UnitTrait trait) => Caster.Traits.Contains(trait);
        yield return Is(UnitTrait.Flying) ? Fly() : Is(UnitTrait.Chaos) || Is(UnitTrait.Daemon) ? GoThroughPortal() : Is(UnitTrait.Mechanical) || Is(UnitTrait.Vehicle) ? Drive()
            : Is(UnitTrait.Dominion) ? Teleport(Caster) : Walk(charges: Is(UnitTrait.Hulking) || CasterUnit?.IsMultiTile == true);
    }

    private IEnumerator Fly()
    {
        ShowAt(Caster, "dust", 1.6f);
        Grow(SizeInFlight, FlightTime);
        return FlyAway(FlightTime, FadeTime);
    }

    /// <summary>It opens before him, and closes when he has stepped in.</summary>
    private IEnumerator GoThroughPortal()
    {
        var target = Caster.Position + new Vector3(MoveDistance, 0, MoveDistance);
        Utils.Effects.Instantiate.InstantiateEffectAt(AbilityArt.Effect("warp", Element, 1.6f, 1), target);
        yield return Utils.Actions.Rotate.WaitForUnitRotation(Caster, target);
        yield return Utils.Flow.Wait.WaitForSeconds(DelayBeforeWalking);
        if (Caster.IsNullOrDisposed()) yield break;
        Utils.Actions.Animate.SetAnimatorParameter(Caster, "Move", true);
        Fade(0, FadeInPortal);
        yield return Utils.Actions.Move.MoveUnitViewVisuallyLinear(Caster, Caster.Position, target, MoveDuration);
        yield return Utils.Flow.Wait.WaitForSeconds(FadeInPortal);
        ShowAt(Caster, "ring", 1.5f);
    }

    /// <summary>Up in a column of light.</summary>
    private IEnumerator Teleport(AUnitView boss)
    {
        ShowAt(boss, "column", 1.6f);
        yield return Utils.Flow.Wait.WaitForSeconds(FadeTime);
        var start = boss.Position;
        Fade(TeleportTime - FadeTime);
        Grow(SizeInLight, TeleportTime);
        yield return Utils.Actions.Move.MoveUnitViewVisuallyLinear(boss, start, start + new Vector3(0, EndDistance, 0), TeleportTime);
    }

    /// <summary>It turns on the spot first.</summary>
    private IEnumerator Drive()
    {
        var goal = FindWayOut();
        yield return Utils.Actions.Rotate.WaitForCasterRotationTowards(goal);
        if (Caster.IsNullOrDisposed()) yield break;
        ShowAt(Caster, "dust", 1.6f);
        Caster.SetAnimatorParameter("Move", true);
        Fade(DriveTime - FadeTime);
        yield return Utils.Actions.Move.MoveUnitViewVisuallyLinear(Caster, Caster.Position, goal, DriveTime);
    }

    /// <summary>Over free ground to the board's edge, or else to its corner. He is gone before he gets there.</summary>
    private IEnumerator Walk(bool charges)
    {
        if (CasterUnit is not { IsDisposed: false } boss) yield break;
        var (tile, way) = (Utils.Board.Tiles.GetUnitTileEntity(boss), charges ? "charge" : "walk");
        var path = Utils.Board.Paths.GetRandomFreePathAwayFromPlayer(tile, boss);
        if (path is not { Count: > 0 })
        {
            KalnViewLogger.Log($"Could not find run away ({way}) path for boss", LogTopic.BattleVisuals, LogLevel.Error);
            path = Utils.Board.Paths.GetFallbackPathToBorder(boss, tile);
        }
        if (path.Count == 0)
        {
            KalnViewLogger.Log($"Could not find run away ({way}) fallback path for boss", LogTopic.BattleVisuals, LogLevel.Error);
            yield break;
        }
        var (goal, isGone) = (path[^1].FeetTiles[0].Position, false);
        ShowAt(boss, "dust", charges ? 1.6f : 1.3f);
        boss.LookAt(path[^1].FeetTiles);
        (boss.AllowMovementToOccupiedTiles, boss.BlockMovementRotation) = (true, !boss.IsMultiTile);
        if (charges) boss.SetMoveDuration(ChargeTime);
        var wake = charges ? Wake(boss) : default;
        boss.Move(path, () => isGone = true, animate: !charges);
        for (var left = LongestWalk; left > 0 && !isGone && !boss.IsDisposed && Vector3.Distance(boss.Position, goal) >= StartFadeDistance; left -= BattleTime.DeltaTime) yield return null;
        EndWake(wake);
        if (isGone || boss.IsDisposed) yield break;
        boss.PlayFinalFade(() => isGone = true, FadeTime);
        yield return Utils.Flow.Wait.WaitWhile(() => !isGone);
    }

    /// <summary>Away from those who stand against him.</summary>
    private Vector3 FindWayOut()
    {
        var enemies = Views.GetAllUnitViews().Where(unit => unit.IsFriend != Caster.IsFriend && !unit.IsDead()).Select(unit => unit.Position).ToArray();
        var away = enemies.Length == 0 ? Vector3.UnitZ : ((Caster.Position - enemies.Aggregate(Vector3.Zero, (sum, at) => sum + at) / enemies.Length) with { Y = 0 }).NormalizedOrZero();
        return Caster.Position + (away == default ? Vector3.UnitZ : away) * WayOut;
    }

    /// <summary>Whoever comes nearer to the eye fills it.</summary>
    private void Grow(float size, float seconds)
    {
        var body = PewPewSharedVisuals.Of(Caster);
        Utils.Flow.Wait.StartManagedCoroutine(AbilityVisualsUtils.MoveActions.Over(seconds, share =>
        {
            if (body != null) body.Resize(1 + (size - 1) * share);
        }));
    }

    private void Fade(float delay, float seconds = FadeTime) => Utils.Flow.Wait.StartManagedCoroutine(FadeLater(delay, seconds));

    private IEnumerator FadeLater(float delay, float seconds)
    {
        yield return Utils.Flow.Wait.WaitForSeconds(delay);
        if (!Caster.IsNullOrDisposed()) Caster.PlayFinalFade(null, seconds);
    }
}
