using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>The caster pays with health and then rushes across the board in one go.</summary>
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

    /// <summary>Shows only the number of the lost health, because the player is looking at the caster's face.</summary>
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

    /// <summary>Whether the message belongs to the reaction of another unit, which has its own visuals.</summary>
    private bool IsOfAnother(IMessage message)
    {
        for (IMessage? at = message.Parent; at != null && at != RootGroup; at = at.Parent)
            if (at.Group?.Type == GroupType.Ability_Power) return true;
        return false;
    }
}
