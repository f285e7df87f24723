/*
 * Draws a line from caster to victim, plays the curse, runs the refresh groups in sequence and
 * then turns the victim to the unit stored under the custom tag.
 */
using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>The controlled unit is connected to the caster by a line and turns to its target.</summary>
[Shows(ActiveAbilityType.MindControl)]
public sealed class MindControlVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        var victim = GetInitialTarget() as UnitView;
        PersistentLineRenderer? line = null;
        if (!victim!.IsNullOrDisposed() && !Caster!.IsNullOrDisposed()) line = Utils.Effects.Instantiate.ShowLineRendererBetween(Caster, victim!, AbilityArt.Line(Element));
        // The line goes away even if the enumerator is disposed before its end.
        try
        {
            yield return Curse();
            yield return Utils.Flow.Execute.ExecuteAndWaitForMessagesInSequence(GetGroupMessages(GroupType.Effect_Refresh));
            // The victim is checked again, since it may have gone during the steps before.
            if (Utils.Stream.Info.GetUnit(TagKey.Custom_Unit_Id) is { } other && !victim!.IsNullOrDisposed()) yield return Utils.Actions.Rotate.WaitForUnitRotation(victim, other);
        }
        finally
        {
            if (line != null) Destroy(line.SceneObject);
        }
    }
}
