/*
 * Shows a unit that flees: Show carries out the UnitFled step itself, then lets the unit run from
 * whoever it fears and fade on the way.
 */
using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>A unit without courage runs away and disappears.</summary>
[Shows(TriggeredAbilityType.BattleFatigue)]
public sealed class BattleFatigueVisuals : StyledPassiveVisuals
{
    private const int Steps = 2;
    private const float FadeTime = 0.4f;
    protected override bool IsAlwaysSeen => GetStepMessage(StepType.UnitFled) != null;

    protected override IEnumerator Show()
    {
        // If the unit is executed, that ability has its own visuals.
        if (GetStepMessage(StepType.UnitFled) is not { WasExecuted: false } flight || GetGroupMessage(TriggeredAbilityType.SummaryExecution) != null || Caster.IsNullOrDisposed()) yield break;
        var feared = Utils.Stream.Info.GetEntityId(TagKey.Attacker_Id);
        var goal = Utils.Board.Tiles.GetFurthestTileViewAwayFromSource(Caster.EntityId, feared, Steps);
        Utils.Flow.Execute.ExecuteMessage(flight);
        Caster.HideHealthAndArmorBar(1);
        ShowAt(Caster, "dust", 1.2f);
        // Without a tile to run to, the unit looks at its own position and the move below is left
        // out, so it fades where it stands.
        Caster.LookAt(goal?.Position ?? Caster.Position);
        // The fade isn't waited for. It lasts 0.4 seconds like the move, so both end together.
        Caster.PlayFinalFade(null, FadeTime);
        if (goal != null) yield return Utils.Actions.Move.MoveUnitViewVisuallyLinear(Caster, Caster.Position, goal.Position, FadeTime);
    }
}
