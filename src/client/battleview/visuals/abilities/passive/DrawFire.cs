using System.Collections;
using Art;
using KalnBattle;

namespace KalnClient;

/// <summary>What the attacker sent at somebody else flies to the caster.</summary>
[Shows(TriggeredAbilityType.DrawFire)]
public sealed class DrawFireVisuals : DivertingVisuals
{
    protected override IEnumerator Show()
    {
        if (GetStepMessage(StepType.TransferDamage) is { } transfer && Utils.Stream.Info.GetUnit(transfer, TagKey.Caster_Id) is { IsDisposed: false } attacker && !Caster.IsNullOrDisposed())
            Shine(StyledVisualsExtensions.MiddleOf(attacker), Caster, 1.2f);
        return Blow(Gesture.Lie);
    }
}
