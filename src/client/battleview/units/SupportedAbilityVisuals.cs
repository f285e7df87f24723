#nullable disable annotations // most units have no visuals of their own for most abilities
using Engine;
using KalnBattle;

namespace KalnClient;

/// <summary>The ability and effect visuals that a unit's model brings along.</summary>
public sealed class SupportedAbilityVisuals : Behaviour
{
    public List<AActiveAbilityVisualsBase> ActiveVisuals = [];
    public List<APassiveAbilityVisualsBase> PassiveVisuals = [];
    public List<ATriggeredEffectVisualsBase> EffectVisuals = [];

    public void Init(Transform parent) { }
    public AActiveAbilityVisualsBase GetActiveAbilityInstance(ActiveAbilityType abilityType) => null;
    public APassiveAbilityVisualsBase GetPassiveAbilityInstance(TriggeredAbilityType abilityType) => null;
    public ATriggeredEffectVisualsBase GetEffectInstance(EffectType effectType) => null;
    public AbilityVisualsBase CreatePassiveAttackInstance() => null;
    public AbilityVisualsBase GetAttackInstanceForPassiveAbility() => null;
    public void AddEffectInstance(ATriggeredEffectVisualsBase effectVisuals) { }
    public bool HasVisualsFor(ActiveAbilityType activeAbilityType) => false;
    public bool HasVisualsForExactType(ActiveAbilityType activeAbilityType) => false;
    public bool HasVisualsFor(TriggeredAbilityType triggeredAbilityType) => false;
    public bool HasVisualsForExactType(TriggeredAbilityType triggeredAbilityType) => false;
    public static ActiveAbilityType? GetFallbackVisualsType(ActiveAbilityType abilityType) => null;
    public bool HasRunningAbilityVisuals() => false;
    public void StopAbilityVisuals() { }
}
