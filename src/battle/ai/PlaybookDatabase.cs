/*
 * Hands out one playbook instance per ability or behaviour type, so whatever a playbook stores
 * carries over between its callers. Each LoadPlaybook overload looks in its own dictionary first,
 * then lets the registrations build the object, and a Load helper initializes and stores it. The
 * registrations are common to all databases, while the instances and their services belong to this
 * one.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>The playbooks of one battle, which tell the computer how to use each ability. They are created on first use and share one random generator.</summary>
public sealed class PlaybookDatabase
{
    private const int DefaultUseProbability = 50;

    private readonly JudgeServices _services;
    private readonly PlaybookRegistrations _registrations;
    /// <summary>
    /// Defaults are kept apart, so that one created for an earlier caller is not returned to a
    /// caller that passes fallbackToDefault as false and expects null.
    /// </summary>
    private readonly Dictionary<ActiveAbilityType, IPlaybook> _loadedPlaybooks = [], _loadedDefaultPlaybooks = [];
    private readonly Dictionary<TriggeredAbilityType, ITriggeredAbilityPlaybook> _loadedTriggeredPlaybooks = [];
    private readonly Dictionary<UnitSpecificBehaviourType, IUnitSpecificBehaviourPlaybook> _loadedUnitBehaviours = [];

    public PlaybookDatabase(JudgeServices services, IUtilitiesDatabase utilitiesDatabase, IKalnLogger logger)
    {
        // The copy leads playbooks back to this database. _registrations is still unset here, so
        // nothing may load a playbook before the constructor ends.
        _services = services with { UtilitiesDatabase = utilitiesDatabase, PlaybookDatabase = this };
        try
        {
            // The first access scans the assembly. If that throws, the Lazy behind it keeps the
            // exception, and each later database fails the same way.
            _registrations = PlaybookRegistrations.All;
        }
        catch (Exception e)
        {
            logger.Log("Error initializing PlaybookDatabase. Check that no ability has been mapped twice.", LogTopic.BattleLogic, LogLevel.Error, e.Message);
            throw;
        }
    }

    /// <param name="fallbackToDefault">Whether an ability without a playbook of its own gets a simple default playbook.</param>
    public IPlaybook? LoadPlaybook(ActiveAbilityType ability, bool fallbackToDefault)
    {
        if (_loadedPlaybooks.TryGetValue(ability, out var playbook)) return playbook;
        if (_registrations.Build(ability) is { } built) return Load(_loadedPlaybooks, ability, built);
        if (!fallbackToDefault) return null;
        return _loadedDefaultPlaybooks.TryGetValue(ability, out playbook)
            ? playbook
            : Load(_loadedDefaultPlaybooks, ability, new DefaultActiveAbilityPlaybook(ability, DefaultUseProbability));
    }

    /// <summary>The playbook of a passive ability; null when it has none.</summary>
    public ITriggeredAbilityPlaybook? LoadPlaybook(TriggeredAbilityType ability) =>
        _loadedTriggeredPlaybooks.TryGetValue(ability, out var playbook) ? playbook : Load(_loadedTriggeredPlaybooks, ability, _registrations.Build(ability));

    /// <inheritdoc cref="LoadPlaybook(TriggeredAbilityType)"/>
    public IUnitSpecificBehaviourPlaybook? LoadPlaybook(UnitSpecificBehaviourType specificBehaviour) =>
        _loadedUnitBehaviours.TryGetValue(specificBehaviour, out var playbook)
            ? playbook : Load(_loadedUnitBehaviours, specificBehaviour, _registrations.Build(specificBehaviour));

    private IPlaybook Load(Dictionary<ActiveAbilityType, IPlaybook> loaded, ActiveAbilityType ability, IPlaybook playbook)
    {
        // Init comes before Add, so a playbook whose Init throws is not stored and the next call
        // builds a new one.
        playbook.Init(_services);
        loaded.Add(ability, playbook);
        return playbook;
    }

    private T? Load<TKey, T>(Dictionary<TKey, T> loaded, TKey key, T? playbook) where TKey : notnull where T : class, ITriggeredAbilityPlaybook
    {
        // A missing playbook is not stored, so each request for such a type asks the registrations
        // again.
        if (playbook == null) return null;
        playbook.Init(_services);
        loaded.Add(key, playbook);
        return playbook;
    }
}
