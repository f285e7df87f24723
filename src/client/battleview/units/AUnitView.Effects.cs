#nullable disable annotations
using KalnBattle;

namespace KalnClient;

// Effects on the unit, their icons, and buffs that several changes make up together
public abstract partial class AUnitView
{
    public OrderedDictionary<EntityId, UnitEffectState> Effects { get; } = [];
    public List<UnitEffectGroup> EffectIcons { get; } = [];
    public OrderedDictionary<ViewEffectType, UnitViewEffectState> ViewEffects { get; } = [];
    public List<UnitViewEffectContributingEffect> GenericBuffEffects { get; } = [];
    public List<UnitViewEffectContributingEffect> GenericDebuffEffects { get; } = [];

    public void InitEffects() { }
    public void AddEffect(
        EntityId effectId, EffectType effectType, int? remainingTurns = null, int? currentLevel = null, EntityId? bondedEntityId = null,
        EntityId? sourceEntityId = null, AbilityType? sourceAbility = null) { }
    public void UpdateEffectTurns(EntityId effectId, int? remainingTurns) { }
    public void UpdateEffectBondedEntity(EntityId effectId, EntityId bondedEntityId) { }
    public void UpdateEffectSourceEntity(EntityId effectId, EntityId sourceEntityId) { }
    public void UpdateEffectLevel(EntityId effectId, int previousLevel, int currentLevel) { }
    public void RemoveEffect(EntityId effectId) { }

    public void AddViewEffect(
        ViewEffectType effectType, List<UnitViewEffectContributingEffect> contributingEffects = null, int? remainingTurns = null,
        bool skipViewUpdate = false) { }
    public void UpdateViewEffectTurns(ViewEffectType effectType, int? remainingTurns) { }
    public void RemoveViewEffect(ViewEffectType effectType, bool skipHudUpdate = false) { }
    public bool IsConfiguredUnitViewEffect(ViewEffectType effect) => false;
    public void UpdateGenericBuffEffect(bool skipViewUpdate = false) { }
    public bool HasGenericBuff() => GenericBuffEffects.Count > 0;
    public bool HasGenericDebuff() => GenericDebuffEffects.Count > 0;
    public void UpdateEffectIcons() { }
    public void UpdateTileEffects() { }
    public void UpdateHudEffects() { }
    public void UpdateRemainingShieldTurns() { }
}
