using System.Collections;
using Engine.Views;
using KalnBattle;

namespace KalnClient;

/// <summary>The way to the target in one go, and through whoever stands at its end.</summary>
[Shows(ActiveAbilityType.RammingSpeed)]
public sealed class RammingSpeedVisuals : StyledAbilityVisuals
{
    protected override bool RunsFirst => true;
    [FromView] public float DelayAfterStartupFx = 0.1f;

    /// <summary>Once the victim has answered the charge, the impact alone strikes.</summary>
    protected override void Animate()
    {
        if (OwnMoves().Count == 0 || HitTargets.Count == 0 || !RootGroup.GetGroupMessages(GroupType.Ability_Power).Exists(answer => answer.EntityId == HitTargets[0].EntityId)) base.Animate();
    }

    protected override IEnumerator Show()
    {
        ShowAt(Caster, "ring", 0.8f);
        yield return Utils.Flow.Wait.WaitForSeconds(DelayAfterStartupFx);
        yield return Charge(rams: true);
    }
}
