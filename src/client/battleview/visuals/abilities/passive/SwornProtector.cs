using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>The guard takes the place of the unit that he protects.</summary>
[Shows(TriggeredAbilityType.SwornProtector_Protect)]
public sealed class SwornProtector_ProtectVisuals : StyledPassiveVisuals
{
    protected override bool IsHidden => GetStepMessages(StepType.ChangePosition).Count < 2;

    protected override IEnumerator Show()
    {
        var ward = GetStepMessages(StepType.ChangePosition).Select(step => Utils.Board.Units.Get(step)).FirstOrDefault(unit => unit != null && unit != Caster);
        if (ward is { IsDisposed: false } && !Caster.IsNullOrDisposed())
        {
            yield return Utils.Actions.Rotate.WaitForUnitRotation(CasterUnit, ward);
            yield return Utils.Actions.Rotate.WaitForUnitRotation(ward, Caster);
        }
        yield return SwapInArc();
        // The guard faces the attacker, because he has come to take the hit.
        if (Utils.Stream.Info.GetUnit(GetInfoMessage(0), TagKey.Caster_Id) is { IsDisposed: false } attacker) yield return Utils.Actions.Rotate.WaitForCasterRotationTowards(attacker);
    }
}

[Shows(TriggeredAbilityType.SwornProtector)]
public sealed class SwornProtectorVisuals() : SummoningVisuals(Arrival.FromAround);
