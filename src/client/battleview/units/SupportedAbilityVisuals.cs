using System.Diagnostics.CodeAnalysis;
using Engine;
using KalnBattle;
using KalnCore;

namespace KalnClient;

/// <summary>The visuals of abilities and effects that belong to a unit's model. Each use creates a copy, which exists as long as the model.</summary>
public sealed class SupportedAbilityVisuals : Behaviour
{
    public List<AActiveAbilityVisualsBase> ActiveVisuals = [];
    public List<APassiveAbilityVisualsBase> PassiveVisuals = [];
    public List<ATriggeredEffectVisualsBase> EffectVisuals = [];

    private readonly Dictionary<ActiveAbilityType, AActiveAbilityVisualsBase> _activeTemplates = [];
    private readonly Dictionary<TriggeredAbilityType, APassiveAbilityVisualsBase> _passiveTemplates = [];
    private readonly Dictionary<EffectType, ATriggeredEffectVisualsBase> _effectTemplates = [];
    private readonly List<AActiveAbilityVisualsBase> _activeInstances = [];
    private readonly List<APassiveAbilityVisualsBase> _passiveInstances = [];
    private AbilityVisualsBase? _passiveAttackInstance;
    private Transform? _parent;

    /// <summary>The ID of the unit whose visuals are looked up if the model has none; null without one.</summary>
    private string? _unitId;

    /// <summary>Uses generated visuals for a model without its own. They depend on the names of the abilities and the unit's weapons.</summary>
    public void UseCatalog(string unitId) => _unitId = unitId;

    /// <summary>Sets the weapons of the unit's normal attack. The second one is used for special attacks.</summary>
    /// <param name="kicks">Whether the unit also kicks between its attacks.</param>
    public void SetWeapons(IReadOnlyList<WeaponProfile> weapons, bool kicks = false)
    {
        if (_unitId == null || weapons.Count == 0) return;
        SceneObject holder = new("Weapons"), made = new("NormalAttack");
        holder.SetActive(false);
        holder.Transform.SetParent(Transform, false);
        made.Transform.SetParent(holder.Transform, false);
        var attack = kicks ? made.Add<FlarretAttackVisuals>() : made.Add<Brem_NormalAttackVisuals>();
        attack.AbilityType = ActiveAbilityType.Brem_NormalAttack;
        attack.WeaponVisualConfigs = [.. weapons.Select(weapon => AbilityArt.Weapon(weapon, false, _unitId)), .. weapons.Select(weapon => AbilityArt.Weapon(weapon, true, _unitId))];
        ActiveVisuals.RemoveAll(visuals => visuals is Brem_NormalAttackVisuals);
        ActiveVisuals.Add(attack);
        _activeTemplates[attack.AbilityType] = attack;
    }

    /// <param name="parent">The parent of the copies.</param>
    public void Init(Transform parent)
    {
        _parent = parent;
        Register(ActiveVisuals, _activeTemplates, visuals => visuals.AbilityType, "Active ability");
        Register(PassiveVisuals, _passiveTemplates, visuals => visuals.PassiveAbilityType, "Passive ability");
        Register(EffectVisuals, _effectTemplates, visuals => visuals.EffectType, "Triggered effect");
    }

    /// <summary>Returns the visuals of an ability. Each of the two normal attacks can replace the other.</summary>
    public AActiveAbilityVisualsBase? GetActiveAbilityInstance(ActiveAbilityType abilityType)
    {
        if (!IsReady("get active ability visuals instance", "abilityType", abilityType)) return null;
        if (_activeTemplates.TryGetValue(abilityType, out var template)) return Create(template, _activeInstances);
        if (GetFallbackVisualsType(abilityType) is { } fallback && HasVisualsFor(fallback)) return GetActiveAbilityInstance(fallback);
        if (_unitId == null) return null;
        var visuals = Create(AbilityVisualsCatalog.Get(abilityType, _unitId), _activeInstances);
        // All attacks of a unit use the same weapons.
        if (visuals is Brem_NormalAttackVisuals attack && ActiveVisuals.Find(known => known is Brem_NormalAttackVisuals) is Brem_NormalAttackVisuals usual)
            attack.WeaponVisualConfigs = usual.WeaponVisualConfigs;
        return visuals;
    }

    public APassiveAbilityVisualsBase? GetPassiveAbilityInstance(TriggeredAbilityType abilityType, AUnitView caster) =>
        !IsReady("get passive ability visuals instance", "abilityType", abilityType) ? null
        : _passiveTemplates.TryGetValue(abilityType, out var template) ? Create(template, _passiveInstances)
        : _unitId == null ? null : Create(AbilityVisualsCatalog.Get(abilityType, _unitId, caster), _passiveInstances);

    public ATriggeredEffectVisualsBase? GetEffectInstance(EffectType effectType) =>
        !IsReady("get effect visuals instance", "effectType", effectType) ? null
        : _effectTemplates.TryGetValue(effectType, out var template) ? Create(template) : _unitId == null ? null : Create(AbilityVisualsCatalog.Get(effectType, _unitId));

    /// <summary>Creates visuals with which a passive ability can attack with the unit's weapon.</summary>
    public AbilityVisualsBase? CreatePassiveAttackInstance()
    {
        var attack = ActiveVisuals.Find(visuals => visuals is Brem_NormalAttackVisuals && visuals != null);
        if (!IsReady<object?>("create passive attack visuals instance", null, null)) return null;
        if (attack != null && _activeTemplates.TryGetValue(attack.AbilityType, out var template)) return _passiveAttackInstance = Create(template);
        // A unit that holds no weapon at the moment uses the attack of its kind.
        return _unitId == null ? null : _passiveAttackInstance = Create(AbilityVisualsCatalog.Get(ActiveAbilityType.Brem_NormalAttack, _unitId));
    }

    public AbilityVisualsBase? GetAttackInstanceForPassiveAbility() => _passiveAttackInstance != null ? _passiveAttackInstance : null;

    /// <summary>Adds visuals that were created elsewhere.</summary>
    public void AddEffectInstance(ATriggeredEffectVisualsBase effectVisuals) => effectVisuals.Transform.SetParent(_parent, false);

    public bool HasVisualsFor(ActiveAbilityType activeAbilityType) =>
        HasVisualsForExactType(activeAbilityType) || GetFallbackVisualsType(activeAbilityType) is { } fallback && HasVisualsForExactType(fallback);
    public bool HasVisualsFor(TriggeredAbilityType triggeredAbilityType) => HasVisualsForExactType(triggeredAbilityType);

    public bool HasVisualsForExactType(ActiveAbilityType activeAbilityType) => ActiveVisuals.Exists(visuals => visuals != null && visuals.AbilityType == activeAbilityType);
    public bool HasVisualsForExactType(TriggeredAbilityType triggeredAbilityType) =>
        PassiveVisuals.Exists(visuals => visuals != null && visuals.PassiveAbilityType == triggeredAbilityType);

    public static ActiveAbilityType? GetFallbackVisualsType(ActiveAbilityType abilityType) => abilityType switch
    {
        ActiveAbilityType.Brem_NormalBossAttack => ActiveAbilityType.Brem_NormalAttack,
        ActiveAbilityType.Brem_NormalAttack => ActiveAbilityType.Brem_NormalBossAttack,
        _ => null,
    };

    /// <summary>Whether visuals of active abilities are running. Effects and attacks of passive abilities don't count.</summary>
    public bool HasRunningAbilityVisuals() =>
        _activeInstances.Exists(visuals => visuals != null && visuals.IsExecuting()) || _passiveInstances.Exists(visuals => visuals != null && visuals.IsExecuting());

    public void StopAbilityVisuals()
    {
        foreach (var visuals in _activeInstances.Concat<AbilityVisualsBase>(_passiveInstances).ToArray())
        {
            if (visuals == null) continue;
            visuals.Stop();
            visuals.Dispose();
        }
    }

    private void Register<TKey, T>(List<T> all, Dictionary<TKey, T> templates, Func<T, TKey> typeOf, string kind) where TKey : notnull where T : Component
    {
        foreach (var visuals in all)
        {
            if (visuals == null) Log.Write(LogKind.Error, $"{kind} is null on : {SceneObject}");
            else templates.Add(typeOf(visuals), visuals);
        }
    }

    private T Create<T>(T template, List<T>? instances = null) where T : Component
    {
        var copy = EngineObject.Clone(template, _parent);
        copy.SceneObject.Name = template.SceneObject.Name;
        instances?.Add(copy);
        return copy;
    }

    [MemberNotNullWhen(true, nameof(_parent))]
    private bool IsReady<T>(string attempt, string? name, T value)
    {
        if (_parent is not null) return true;
        var message = $"Trying to {attempt} but SupportedAbilityVisuals is not initialized";
        if (name == null) KalnViewLogger.Log(message, LogTopic.BattleVisuals, LogLevel.Warning);
        else KalnViewLogger.Log(message, LogTopic.BattleVisuals, LogLevel.Warning, StackDict.New(name, value));
        return false;
    }
}
