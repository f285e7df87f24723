using System.Collections;
using Art;
using KalnBattle;

namespace KalnClient;

/// <summary>The wreck disappears, and its pilot stands there in his machine again.</summary>
[Shows(ActiveAbilityType.MechRepair)]
public sealed class MechRepairVisuals : StyledAbilityVisuals
{
    private const float ClimbTime = 0.45f, ClimbHeight = 4, AsPilot = 0.72f, AsWreck = 0.2f;

    /// <summary>The ring around the wreck has the colour of help, because it is repaired.</summary>
    protected override Element Harm => Element.Nature;

    protected override IEnumerator Show()
    {
        if (GetInitialTarget() is not { } wreck) yield break;
        ShowThing(wreck, Gesture.Sink, 0.7f);
        yield return this.Send([(wreck, "motes")], Element);
        if (Caster!.IsNullOrDisposed()) yield break;
        PewPewSharedVisuals.Of(Caster)?.Resize(AsPilot);
        yield return Utils.Actions.Move.MoveInArcCoroutine(Caster, Caster.Position, wreck.Position, ClimbTime, ClimbHeight, 1.25f);
        // The wreck only shrinks instead of dying, because the pilot climbs into it.
        if (wreck is AUnitView { IsDisposed: false } machine) machine.ObjectTransform.LocalScale *= AsWreck;
        ShowAt(wreck, "burst");
        yield return Utils.Flow.Execute.ExecuteAndWaitForMessages(RootGroup.GetGroupMessage(GroupType.MechRepair)!);
        if (Caster.IsNullOrDisposed()) yield break;
        PewPewSharedVisuals.Of(Caster)?.Resize(1);
        Caster.SetPreventAttackTimeline(false);
        ShowAt(Caster, "bless", 1.1f);
        Caster.PlayRepairEffect();
    }
}
