using System.Collections;
using Art;
using KalnBattle;

namespace KalnClient;

/// <summary>The caster turns to the attacker and takes the hits that were meant for another unit.</summary>
[Shows(TriggeredAbilityType.DrawFire)]
public sealed class DrawFireVisuals : DivertingVisuals
{
    protected override IEnumerator Show()
    {
        if (GetAttacker() is { } attacker) yield return Utils.Actions.Rotate.WaitForCasterRotationTowards(attacker);
        // The light is shown only for the first hit of an attack, because the others take the same way.
        if (Utils.Stream.Info.GetBoolean(TagKey.Attack_Is_First_Hit) && !Caster.IsNullOrDisposed()
            && Utils.Stream.Info.GetUnit(GetStepMessage(StepType.TransferDamage), TagKey.Original_Target_Id) is { IsDisposed: false } spared)
            Shine(StyledVisualsExtensions.MiddleOf(spared), Caster, 1.2f);
        yield return Blow(Gesture.Lie);
    }
}
