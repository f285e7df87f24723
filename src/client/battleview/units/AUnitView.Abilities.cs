#nullable disable annotations
using Engine;
using KalnBattle;

namespace KalnClient;

// Abilities, the start of their animations, and named parts of the model
public abstract partial class AUnitView
{
    public List<IUnitAbility> Abilities { get; private set; } = [];

    public void AddActiveAbility(ActiveAbilityType abilityType, KalnBattle.AbilityState abilityState, int? ammoCost = null) { }
    public void UpdateActiveAbilityUsed(ActiveAbilityType abilityType, bool canStillBeUsed) { }
    public void UpdateActiveAbilityCooldownTurns(ActiveAbilityType abilityType, int turns) { }
    public void UpdateActiveAbilityDisabled(ActiveAbilityType abilityType, bool isDisabled) { }
    public void UpdateActiveAbilityHasEnoughAmmo(ActiveAbilityType abilityType, bool enough) { }
    public void BlockAbility(ActiveAbilityType abilityType, EffectType blockingReason) { }
    public void UnblockAbility(ActiveAbilityType abilityType) { }
    public void UpdatePassiveAbility(TriggeredAbilityType triggeredAbilityType, KalnBattle.AbilityState abilityState, AbilityConfiguration config) { }
    public void RemoveTriggeredAbility(int triggeredAbilityIndex) { }
    public void RemoveActiveAbility(int activeAbilityIndex) { }
    public void OverrideAllActiveAbilityLevel(int level) { }
    public IUnitAbility GetAbility(ActiveAbilityType activeAbilityType) => null;
    public IUnitAbility GetAbility(TriggeredAbilityType triggeredAbilityType) => null;
    public IUnitAbility GetAbility(AbilityType abilityType) => null;
    public List<IUnitAbility> StillUsableActiveAbilities() => [];

    /// <summary>The normal attack's visuals, for a passive ability that makes the unit attack.</summary>
    public AbilityVisualsBase CreateAttackAbilityForPassive() => null;
    public AbilityVisualsBase GetAttackAbilityForPassive() => null;
    public AActiveAbilityVisualsBase GetActiveAbility(ActiveAbilityType abilityType) => null;
    public APassiveAbilityVisualsBase GetPassiveAbility(TriggeredAbilityType abilityType) => null;
    public ATriggeredEffectVisualsBase GetEffect(EffectType effectType) => null;
    public void AddEffectInstance(ATriggeredEffectVisualsBase effectVisuals) { }

    public new void StartAttack(bool startTimeline, bool isImpostor = false) { }
    public new void StartPassiveAbility(bool startTimeline) { }
    public new void StartAbility(bool startTimeline, bool isImpostor = false, int? range = null, int? abilityId = null) { }
    public void StartAbility(AbilityAnimationType abilityAnimationType, UnitTimelines.Type? timeline = null, bool allowDying = false) { }
    public void PlayAddTimeline(bool isSpawning, bool waitForIdle, Action<AUnitView> onFinished) => onFinished?.Invoke(this);
    public void OverrideNormalAttackAnimation(AbilityAnimationType animationType) { }
    public void ResetNormalAttackAnimation() { }
    public AbilityAnimationType? GetOverrideNormalAttackAnimation() => null;
    public void UseUseSpecialWeapon(bool forceUseSpecialWeapon) { }
    public bool GetForceUseSpecialWeapon() => false;

    public SceneObject GetVisualElement(string visualElementId) => null;
    public void AddVisualElement(string visualElementId, SceneObject visualElement) { }
    public void RemoveVisualElement(string visualElementId) { }
}
