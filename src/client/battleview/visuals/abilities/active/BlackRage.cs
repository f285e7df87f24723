using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>His own blood first, and then across the board in one go.</summary>
[Shows(ActiveAbilityType.BlackRage)]
public sealed class BlackRageVisuals : StyledAbilityVisuals
{
    protected override bool RunsFirst => true;

    protected override IEnumerator Show()
    {
        Utils.Flow.Wait.StartManagedCoroutine(Utils.Effects.Camera.PlayRepeatedCameraShakes(AbilityVisualsUtils.CameraShake.Critical, 0.15f, 2));
        yield return Bleed();
        yield return Charge();
    }

    /// <summary>Everybody looks at his face now, so nothing comes over it but the number.</summary>
    private IEnumerator Bleed()
    {
        if (Caster.IsNullOrDisposed() || Caster.IsDead()) yield break;
        var price = RootGroup.GetStepMessagesRecursively(step =>
            step.Type == StepType.ChangeStats && step.EntityId == Caster.EntityId && !step.WasExecuted && step.Tags.ContainsKey(TagKey.UnitStats_RemainingHealth) && !IsOfAnother(step));
        if (price.Count == 0) yield break;
        Caster.PlayOnlyHitAnimation();
        ShowAt(Caster, "slash", 0.8f);
        yield return Utils.Flow.Execute.ExecuteAndWaitForMessagesInSequence(price);
    }

    /// <summary>Whoever answers him shows that himself.</summary>
    private bool IsOfAnother(IMessage message)
    {
        for (IMessage? at = message.Parent; at != null && at != RootGroup; at = at.Parent)
            if (at.Group?.Type == GroupType.Ability_Power) return true;
        return false;
    }
}
