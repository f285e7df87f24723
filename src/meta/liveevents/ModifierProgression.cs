/*
 * Turns the modifier configurations of live events into modifier objects and answers which of them
 * apply right now. ModifierProgression rebuilds its whole list from its sources when one of the
 * events it subscribes to fires, and queries filter that list without changing it.
 * LiveEventModifierSource groups configurations under the live event's id, and the same id comes
 * back to its IsActive when a modifier is asked whether it is active. Init has to run before a
 * rebuild that meets a battle environment ability, because the unit progression is handed to the
 * modifier at that moment.
 */
using KalnCore;

namespace KalnMeta;

/// <summary>A source of modifiers, such as live events.</summary>
public interface IModifierSource
{
    /// <summary>
    /// The key is the source id, which a modifier made from the list keeps and later passes to
    /// IsActive.
    /// </summary>
    Dictionary<string, List<AModifierConfig>> GetConfigs();
    bool IsActive(string sourceId);
}

/// <summary>Makes the modifiers again whenever events change. Which of them are active is asked each time.</summary>
public class ModifierProgression : IModifierProgression
{
    private readonly List<IModifierSource> _sources;
    private readonly IKalnLogger _logger;
    private readonly List<AModifier> _modifiers = [];
    /// <summary>
    /// Null until Init runs. Modifiers take the value that is here when they are created, so a
    /// later Init doesn't reach those already in the list.
    /// </summary>
    private IUnitProgression _unitProgression = null!;

    public ModifierProgression(
        ILiveEventsProgression liveEventsProgression, List<IModifierSource> sources, IUserProgressionData userProgressionData,
        IGameConfigUpdatedEvents gameConfigUpdatedEvents, IKalnLogger logger)
    {
        (_sources, _logger) = (sources, logger);
        // The constructor only subscribes: the list stays empty until one of these events fires or
        // OnModifiersChanged is called.
        userProgressionData.OnSyncedPlayerState += CreateModifiers;
        liveEventsProgression.OnLiveEventOrOfferModuleAdded += _ => CreateModifiers();
        liveEventsProgression.OnLiveEventRemoved += CreateModifiers;
        gameConfigUpdatedEvents.OnPostGameConfigUpdate += CreateModifiers;
    }

    /// <summary>Sets the units, which are made later.</summary>
    public void Init(IUnitProgression unitProgression) => _unitProgression = unitProgression;
    public void OnModifiersChanged() => CreateModifiers();
    public List<AModifier>? GetActiveModifiers(params List<IFilter> filters) => GetActiveModifiers<AModifier>(filters);

    public List<T>? GetActiveModifiers<T>(params List<IFilter> filters) where T : AModifier
    {
        // Activity is checked on each call, so a modifier drops out when its event ends, without a
        // rebuild.
        List<T> active = [.. _modifiers.Where(modifier => modifier.IsActive()).OfType<T>().Where(modifier => FilterUtils.MatchesFilters(modifier, filters))];
        return active.Count > 0 ? active : null;
    }

    private void CreateModifiers()
    {
        // Without this, a rebuild would add the modifiers a second time.
        _modifiers.Clear();
        foreach (IModifierSource source in _sources)
        {
            foreach (var (sourceId, configs) in source.GetConfigs())
            {
                foreach (AModifierConfig config in configs)
                {
                    switch (config)
                    {
                        case ModifierConfig_UnitXp xp: _modifiers.Add(new Modifier_UnitXp(xp, sourceId, source.IsActive)); break;
                        case ModifierConfig_BattleEnvironmentAbility ability:
                            _modifiers.Add(new Modifier_BattleEnvironmentAbility(ability, sourceId, source.IsActive, _unitProgression));
                            break;
                        case ModifierConfig_Unknown: _logger.LogError("Unknown modifier {0} for {1} detected.", config, sourceId); break;
                        default: _logger.LogError("Modifier {0} not yet implemented.", config.GetType().Name); break;
                    }
                }
            }
        }
    }
}

/// <summary>Finds the modifiers of live events. A bonus on experience becomes a modifier too.</summary>
public class LiveEventModifierSource(ILiveEventsProgression liveEventsProgression, IFeatureUnlocker featureUnlocker) : IModifierSource
{
    public Dictionary<string, List<AModifierConfig>> GetConfigs()
    {
        Dictionary<string, List<AModifierConfig>> configs = [];
        foreach (LiveEventProgressionData liveEvent in liveEventsProgression.GetAllLiveEventsWithModuleOfType<ModifierEventModuleData>())
        {
            Add(liveEvent, liveEvent.GetComponent<ModifierEventModuleData>()?.modifiers);
        }
        foreach (LiveEventProgressionData liveEvent in liveEventsProgression.GetAllLiveEventsWithModuleOfType<GameModeExtraRewardEventModuleData>())
        {
            // Only the first module that rewards experience is used, and an event without one is
            // skipped.
            if (liveEvent.GetAllComponents<GameModeExtraRewardEventModuleData>().Find(module => module.rewards.IsXp()) is not { } module) continue;
            Add(liveEvent,
            [
                new ModifierConfig_UnitXp
                {
                    // The calculator expects the whole percentage, not the bonus: a bonus of 20 is
                    // stored as 120, a factor of 1.2. An empty list of game modes means no
                    // restriction, not that no mode is allowed.
                    type = ModifierType.unitXp, modificationOperator = ModificationOperator.multiply, percentageModifier = true,
                    modifier = module.rewards.xpBonus!.bonusPercentage + 100, gameModeRestrictions = module.gameModes is { Count: > 0 } modes ? new() { allowed = modes } : null,
                },
            ]);
        }
        return configs;

        // An event may have modifiers and a bonus on experience.
        void Add(LiveEventProgressionData liveEvent, List<AModifierConfig>? more)
        {
            string id = liveEvent.liveEventId.GetStringValue() ?? "";
            // Appends to what the first loop stored under the same id, so an event with two
            // modifiers and a bonus ends with three. A null list adds no key.
            if (more != null) configs[id] = [.. configs.GetValueOrDefault(id) ?? [], .. more];
        }
    }

    public bool IsActive(string sourceId) => liveEventsProgression.IsActiveForPlayer(new(sourceId), featureUnlocker);
}
