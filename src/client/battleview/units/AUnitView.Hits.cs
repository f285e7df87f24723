#nullable disable annotations
using KalnBattle;

namespace KalnClient;

// Hits, healing, death, revival and fades. Values that are queued add up until DequeueFlyouts shows them.
public abstract partial class AUnitView
{
    /// <summary>Keeps hits from turning the unit towards the attacker.</summary>
    public bool PreventOnHitRotation { set => _preventOnHitRotation = value; }
    private protected bool _preventOnHitRotation;

    public void GetHit(StepMessage step, bool queueUpdate, bool isLastHitFromThisAttack, bool setStepExecuted, Vector3? attackerPosition = null) { }
    protected abstract void GetHitInternal(StepMessage step, bool queueUpdate, bool isLastHitFromThisAttack, Vector3? attackerPosition);

    /// <returns>The health gained.</returns>
    public int Heal(StepMessage step, bool queueUpdate, bool showEffect, bool setStepExecuted, int members) => 0;

    /// <returns>The armour gained.</returns>
    public int RestoreArmor(StepMessage step, bool queueUpdate, bool showEffect, bool setStepExecuted) => 0;
    public void Repair(StepMessage step, bool queueUpdate, bool setStepExecuted, int members) { }
    public void ExecuteWithoutHealEffect(Action action) => action();

    public void DequeueFlyouts() { }
    public void ShowHpArmorFlyout(int hpDamage, int armorDamage, int shieldDamage, bool wasBlocked, bool wasEvaded, bool wasWoundedBeforeHeal) { }
    public void ShowFledFlyout() { }
    public void ShowExecutedFlyout() { }
    public void ShowMissedFlyout() { }

    public void PlayHitOrDeath(
        bool hpOrArmorIsRemoved, bool shieldIsRemoved, bool wasOverkill, bool wasMemberKilled, bool isLastHitFromThisAttack, int numMembersKilled) { }
    public void PlayOnlyHitAnimation() { }
    public void PlayBlockAnimation(Vector3? attackerPosition, UnitView attacker) { }
    public void PlayShieldHit() { }

    public void PlayDead() { }
    public void PlayOverkill() { }
    public void PlayDeadOrOverkill(bool isOverkill) { }
    public void PlayDeadOrOverkillIfNotAlready(bool isOverkill) { }
    public void PlayOverkillEffect() { }
    public void OnDeath() { }
    public void PlayDeathSound() { }
    public void PlayMembersDead(int numMembersKilled) { }
    public void PlayMemberDead(int indexOffset) { }
    public void PlayMemberFadeOutEffect(int indexOffset) { }
    public int GetLastDeadMemberReferenceIndex(int offset) => offset + AliveMembers - 1;
    public int GetNumDeadMembers() => InitialMembers - AliveMembers;
    public void FadeInHealedMembers(int members) { }

    public void PlayPreventDying() { }
    public void SetAnimatorStateForRevive() { }
    public void PlayReviveEffect(int visualVariant) { }
    public void PlayHealEffect() { }
    public void PlayRepairEffect() { }
    public void PlayHitEffect() { }

    public void PlayFadeIn(Action onFinish = null, float fadeTime = 0.25f, bool dontFadeIfVisible = false) => onFinish?.Invoke();
    public void PlayFadeEffect(Action onFinish, bool isFinalFade, float fadeTime) => onFinish?.Invoke();
    public void PlayFinalFadeEffect(Action onFinish, float fadeTime) => PlayFadeEffect(onFinish, true, fadeTime);
    public void PlayFinalFade(Action onFinish, float fadeTime) => PlayFinalFadeEffect(onFinish, fadeTime);
    public void PlayTemporaryFade(Action onFinish, float fadeTime) => PlayFadeEffect(onFinish, false, fadeTime);

    /// <summary>Takes the unit off the board; the callback comes when nothing of it is to be seen.</summary>
    public void PlayRemove(Action onFinish, float fadeTime) => onFinish?.Invoke();

    public void SetNextShieldView(ShieldView shieldView) { }
    public void UpdateShieldView() { }
    public void PlayShieldDeath() { }
    public bool GetVisualNoRotationOnHit() => false;
}
