/*
 * Lets a run collect the enhancements on its map, which either restore heroes or strengthen them
 * in battle. Restoring writes to the health of the heroes, while the others become modifiers in
 * the event's modifier module, with the enhancement's id as their source. The methods that read
 * active enhancements use that module and match its modifiers with the configs of the tier. Each
 * claim checks the node first, applies the effect and calls ClaimEnhancement after it, which marks
 * the node and saves.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta;

public sealed partial class MachinesOfWarEventProgression
{
    /// <summary>
    /// An index without a node gives null quietly, while a node of another type is also reported.
    /// </summary>
    public MachineOfWarEnhancementConfig? GetEnhancementConfig(int tierIndex, int nodeIndex)
    {
        if (GetMapNode(tierIndex, nodeIndex) is not { } node) return null;
        if (node is MowEventEnhancementNodeDto enhancement) return GetEnhancementConfig(enhancement);
        ReportWrongType(tierIndex, nodeIndex, MapNodeType.incursionEnhancement, node.type);
        return null;
    }

    public MachineOfWarEnhancementState GetEnhancementState(int tierIndex, int nodeIndex) => new(GetNodeState(nodeIndex));

    /// <summary>
    /// The id is put into the result, because modifiers are later matched with their enhancement by
    /// it. An id that the event does not configure gives null.
    /// </summary>
    private MachineOfWarEnhancementConfig? GetEnhancementConfig(MowEventEnhancementNodeDto enhancementNode) =>
        enhancementNode.enhancementId is { } id && Module?.mowConfig?.enhancements?.GetValueOrDefault(id) is { } config
            ? new(config.type, config.unitAmount, config.abilityId, config.stacks, id)
            : null;

    private List<MachineOfWarEnhancementConfig> GetEnhancementConfigsForTier(MachinesOfWarEventModuleData module, int tierIndex) =>
        [.. GetMap(module, tierIndex).OfType<MowEventEnhancementNodeDto>().Select(GetEnhancementConfig).OfType<MachineOfWarEnhancementConfig>()];

    // The enhancements of the run

    /// <summary>The enhancements of the current run; empty outside a run.</summary>
    private (List<MachineOfWarEnhancementConfig> Configs, List<ModifierConfig_BattleEnvironmentAbility> Modifiers) GetEnhancementAndModifierConfigs()
    {
        if (!GetVisibleLiveEvent(out LiveEventProgressionData? liveEvent, out MachinesOfWarEventModuleData? module) || module.selectedTier is not { } tier) return ([], []);
        List<AModifierConfig>? modifiers = liveEvent.GetComponent<ModifierEventModuleData>()?.modifiers;
        // Without a modifier module the configs are left out as well, since an enhancement counts
        // as active only through a modifier.
        return modifiers == null ? ([], []) : (GetEnhancementConfigsForTier(module, tier), [.. modifiers.OfType<ModifierConfig_BattleEnvironmentAbility>()]);
    }

    /// <summary>
    /// Merges the modifiers of one source into one entry under the enhancement's id: two modifiers
    /// with the targets a and b give one entry whose Units are a and b.
    /// </summary>
    public Dictionary<string, MachineOfWarActiveEnhancement> GetActiveEnhancements()
    {
        Dictionary<string, MachineOfWarActiveEnhancement> active = [];
        var (configs, modifiers) = GetEnhancementAndModifierConfigs();
        foreach (ModifierConfig_BattleEnvironmentAbility modifier in modifiers)
        {
            // Skips modifiers that do not stem from an enhancement of this tier. A match also
            // proves that source is not null, which the lines below rely on.
            if (configs.Find(config => config.EnhancementId == modifier.source) is not { } config) continue;
            // Null stands for all heroes, so it must stay distinct from a list.
            List<string>? units = modifier.target == null ? null : [modifier.target];
            if (active.TryGetValue(modifier.source!, out MachineOfWarActiveEnhancement? previous))
            {
                // Each further modifier from the same source makes the enhancement one step stronger.
                active[modifier.source!] = previous with { Stack = previous.Stack + 1, Units = units == null ? previous.Units : [.. previous.Units ?? [], .. units] };
            }
            else active[modifier.source!] = new(config, modifier.stack ?? 1, units);
        }
        return active;
    }

    /// <summary>
    /// Takes the first active enhancement of the type, or 0 if there is none. Without unit
    /// targeting, only those whose Units are null count.
    /// </summary>
    public int GetEnhancementStack(MachineOfWarEventEnhancementType enhancementType, bool includeUnitTargetingEnhancements) =>
        GetActiveEnhancements().Values.FirstOrDefault(active => active.Config.Type == enhancementType && (includeUnitTargetingEnhancements || active.Units == null))?.Stack ?? 0;

    /// <summary>
    /// Lists what was given to this hero in particular; modifiers for all heroes have no target and
    /// are not included. A type appears once per modifier, so it can repeat.
    /// </summary>
    public List<MachineOfWarEventEnhancementType> GetEnhancementsForUnit(string unitId)
    {
        var (configs, modifiers) = GetEnhancementAndModifierConfigs();
        return
        [
            .. modifiers.Where(modifier => modifier.target == unitId).Select(modifier => configs.Find(config => config.AbilityId == modifier.abilityId))
                .OfType<MachineOfWarEnhancementConfig>().Select(config => config.Type),
        ];
    }

    // Claiming

    public List<UnitModelWithHealth> ApplyHealEnhancement(List<string> unitIds, int tierIndex, int nodeIndex) =>
        Restore(MachineOfWarEventEnhancementType.Heal, unitIds, tierIndex, nodeIndex);
    public List<UnitModelWithHealth> ApplyResurrectEnhancement(List<string> unitIds, int tierIndex, int nodeIndex) =>
        Restore(MachineOfWarEventEnhancementType.Resurrect, unitIds, tierIndex, nodeIndex);

    /// <summary>
    /// Healing and resurrecting both fill the health up; the type only ensures that the node holds
    /// what the caller expects. An empty list means that nothing was claimed.
    /// </summary>
    private List<UnitModelWithHealth> Restore(MachineOfWarEventEnhancementType type, List<string> unitIds, int tierIndex, int nodeIndex)
    {
        if (GetEnhancementConfig(tierIndex, nodeIndex)?.Type != type || !CanClaim(tierIndex, nodeIndex)) return [];
        unitIds.ForEach(SetUnitHpToFull);
        ClaimEnhancement(nodeIndex, unitIds);
        // Read after the change, so the returned heroes already show full health.
        return GetAvailableUnits(tierIndex, null).FindAll(unit => unitIds.Contains(unit.UnitModel.Id));
    }

    public void ApplyGenericEnhancement(List<string> unitIds, int tierIndex, int nodeIndex)
    {
        MachineOfWarEnhancementConfig? config = GetEnhancementConfig(tierIndex, nodeIndex);
        if (config == null) return;
        if (!IsEnhancementValid(config))
        {
            _logger.LogError("Enhancement {0} with abilityId {1} not valid! Missing triggeredAbilityType!", config.EnhancementId, config.AbilityId);
            return;
        }
        // CanClaim comes first, so that no modifier module is created for a node that cannot be
        // claimed.
        if (!CanClaim(tierIndex, nodeIndex) || GetOrCreateModifierEventModule() is not { } module) return;
        // A positive UnitAmount means one modifier per chosen hero, otherwise a single one without
        // a target serves all.
        if (config.UnitAmount > 0) ApplyUnitTargetedEnhancement(config, module, unitIds);
        else ApplyEnhancement(config, module, null);
        ClaimEnhancement(nodeIndex, unitIds);
        // Announced last, when the modifiers, the claimed node and the save are all up to date.
        _modifierProgression.OnModifiersChanged();
    }

    private static bool IsEnhancementValid(MachineOfWarEnhancementConfig? config) => config?.GetTriggeredAbilityType() != null;

    /// <summary>Whether an enhancement can be taken now: not twice, and not from both ways of a fork.</summary>
    private bool CanClaim(int tierIndex, int nodeIndex) => IsRunStarted(tierIndex) && GetNodeState(nodeIndex) == MachineOfWarMapNodeState.Available;

    /// <summary>
    /// Guarantees a modifiers list in the module it returns, which the methods below use without a
    /// null check.
    /// </summary>
    private ModifierEventModuleData? GetOrCreateModifierEventModule()
    {
        if (!GetVisibleLiveEvent(out LiveEventProgressionData? liveEvent, out _)) return null;
        if (!liveEvent.TryGetComponent(out ModifierEventModuleData? module)) liveEvent.AddComponent(module = new() { type = LiveEventModuleType.GameModifier });
        module.modifiers ??= [];
        return module;
    }

    private static void ApplyUnitTargetedEnhancement(MachineOfWarEnhancementConfig config, ModifierEventModuleData module, List<string> unitIds)
    {
        foreach (string unitId in unitIds) ApplyEnhancement(config, module, unitId);
    }

    /// <param name="unitId">The hero who gets it; null for all.</param>
    private static void ApplyEnhancement(MachineOfWarEnhancementConfig config, ModifierEventModuleData module, string? unitId)
    {
        // The first pick adds a modifier with stack 1. A second pick for the same target raises it
        // to 2 if the enhancement stacks, and otherwise changes nothing.
        if (FindEnhancementModifier(config, module, unitId) is not { } modifier) module.modifiers!.Add(CreateNewModifier(config.AbilityId, unitId, config.EnhancementId));
        else if (config.Stacks) modifier.stack++;
    }

    /// <summary>
    /// Source and target must both match, so the same enhancement on two heroes is kept as two
    /// modifiers.
    /// </summary>
    private static ModifierConfig_BattleEnvironmentAbility? FindEnhancementModifier(MachineOfWarEnhancementConfig config, ModifierEventModuleData module, string? unitId) =>
        module.modifiers!.OfType<ModifierConfig_BattleEnvironmentAbility>().FirstOrDefault(modifier => modifier.source == config.EnhancementId && modifier.target == unitId);

    /// <summary>
    /// The stack has to start at 1, because raising a null stack would leave it null. The
    /// restriction limits the effect to this event's battles.
    /// </summary>
    private static ModifierConfig_BattleEnvironmentAbility CreateNewModifier(string? abilityId, string? unitId, string? enhancementId) => new()
    {
        type = ModifierType.battleEnvironmentAbility, source = enhancementId, abilityId = abilityId, stack = 1, target = unitId,
        gameModeRestrictions = new() { allowed = [GameMode.MachinesOfWarEvent] },
    };

    /// <summary>
    /// Once the index is in claimedNodesIndices, IsNodeCompleted holds for the node, and nodes
    /// unlocked by it can be reached.
    /// </summary>
    private void ClaimEnhancement(int nodeIndex, List<string> units)
    {
        if (!GetVisibleLiveEvent(out LiveEventProgressionData? liveEvent, out MachinesOfWarEventModuleData? module) || module.currentRun == null) return;
        _gameEventService.ClaimMachineOfWarEnhancement(liveEvent.liveEventId, nodeIndex, units);
        (module.currentRun.claimedNodesIndices ??= []).Add(nodeIndex);
        _userProgressionSave.Save(UserProgressionSaveType.All);
    }
}
