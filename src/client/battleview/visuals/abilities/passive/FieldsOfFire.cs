using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>What the guns suffer who have pinned each other down: nobody fires.</summary>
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
