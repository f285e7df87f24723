using System.Collections;
using Art;
using KalnBattle;

namespace KalnClient;

/// <summary>Rides the victim down, and stands where it stood.</summary>
[Shows(ActiveAbilityType.NobleCharge)]
public sealed class NobleChargeVisuals : StyledAbilityVisuals
{
    private const float GivesWayTime = 0.18f;

    protected override bool RunsFirst => true;

    protected override void Animate()
    {
        // Whom nobody makes room for has to strike from where he stopped.
        if (AbilityVisualsUtils.StreamMessages.GetMoves(RootGroup).TrueForAll(step => step.EntityId == Caster.EntityId)) Utils.Actions.Animate.SetAnimatorTrigger(Caster, "Short");
        base.Animate();
    }

    protected override IEnumerator Show()
    {
        yield return Run(rams: true);
        // Whoever gives way has done so when his loss is told, or it would stand over the rider.
        Push();
        yield return Utils.Flow.Wait.WaitForSeconds(GivesWayTime);
        yield return Blow(Gesture.Lie);
    }
}
