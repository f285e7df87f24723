/*
 * Plays an assault in one Show: the inherited arrival comes first, then the attack, then the
 * departure. Units named by RemoveUnit steps leave in arcs that run side by side. _hasShaken
 * belongs to the object, so a later Show on it doesn't shake the camera again.
 */
using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>The units fly in from beyond the board, attack together, and leave in their next turn.</summary>
[Shows(TriggeredAbilityType.AggressiveOnslaught)]
public sealed class AggressiveOnslaughtVisuals() : SummoningVisuals(Arrival.FromFar, apart: 0)
{
    private const float FlyingTime = 0.7f, Height = 6, RetreatScale = 1.2f, Beyond = 0.2f;
    private bool _hasShaken;
    protected override bool IsAlwaysSeen => GetStepMessage(StepType.RemoveUnit) != null;

    protected override Vector3 BeyondBoard(AUnitView unit) => FindFarSide(unit, Beyond);

    protected override IEnumerator Show()
    {
        var areComing = RootGroup.GetGroupMessagesRecursively(GroupType.AddUnit).Exists(IsOwn);
        yield return base.Show();
        // The camera shakes only at the first landing.
        if (areComing && !_hasShaken)
        {
            _hasShaken = true;
            Utils.Effects.Camera.PlayCriticalAttackCameraShake();
        }
        yield return Assault();
        // Every flight adds one when it starts and takes one away in onFinish. With three leavers
        // the wait below ends after the third is done, and with none it ends at once.
        var flying = 0;
        foreach (var step in GetStepMessages(StepType.RemoveUnit))
        {
            // A unit that is missing or disposed is skipped before it is counted, so it can't hold
            // up the wait.
            if (Utils.Board.Units.Get(step.EntityId) is not { IsDisposed: false } unit) continue;
            flying++;
            ShowAt(unit, "dust", 1.2f);
            unit.HideHealthAndArmorBar(1);
            Utils.Flow.Wait.StartManagedCoroutine(Utils.Actions.Move.MoveInArcCoroutine(
                unit, unit.Position, BeyondBoard(unit), FlyingTime, Height, RetreatScale, onFinish: () => flying--));
        }
        yield return Utils.Flow.Wait.WaitWhile(() => flying > 0);
    }
}
