using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>Shows the effects of guns that hold each other down. There are no shots.</summary>
[Shows(TriggeredAbilityType.FieldsOfFire)]
public sealed class FieldsOfFireVisuals : StyledPassiveVisuals
{
    private const float SupressionDelay = 0.3f;

    protected override IEnumerator Show()
    {
        var pinned = GetEffectMessages(EffectType.Pinned);
        foreach (var target in HitTargets) Strike(target);
        if (HitTargets.Count > 0 && pinned.Count > 0) yield return Utils.Flow.Wait.WaitForSeconds(SupressionDelay);
        yield return Curse();
        yield return Utils.Flow.Execute.ExecuteAndWaitForMessagesInParallel(pinned);
    }
}
