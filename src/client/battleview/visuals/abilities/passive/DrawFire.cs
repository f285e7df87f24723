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
        if (GetAttacker() is { } attacker)
        {
            yield return Utils.Actions.Rotate.WaitForCasterRotationTowards(attacker);
            Shine(StyledVisualsExtensions.MiddleOf(attacker), Caster, 1.2f);
        }
        yield return Blow(Gesture.Lie);
    }
}
