
/*
 * Checks AbilityAndEffectCache with entities from a test match and a stubbed abilities database
 * that answers from a table of parts. Each test builds units from ability types, hands them to the
 * cache, changes something and reads back what the cache lists, as text or as a count. xUnit
 * creates a new instance for each test, so entity ids start again at 1 and the expected texts can
 * name them.
 */
namespace KalnBattle.Tests;

/// <summary>In which order abilities and effects hear of events.</summary>
public class AbilityAndEffectCacheTests
{
    private const TriggeredAbilityType Early = TriggeredAbilityType.Parry, Normal = TriggeredAbilityType.Bounce;

    private readonly TestMatch _match = new();
    /// <summary>
    /// Parry has two parts of different priority, so one ability can stand at two places in the
    /// list.
    /// </summary>
    private readonly Dictionary<TriggeredAbilityType, List<ITriggeredAbility>> _parts = new()
    {
        [Early] = [Part(AbilityPriority.Early), Part(AbilityPriority.Normal)],
        [Normal] = [Part(AbilityPriority.Normal)],
    };
    private readonly AbilityAndEffectCache _cache;

    public AbilityAndEffectCacheTests()
    {
        var abilities = Fake.Of<IAbilitiesDatabase>(out var stub);
        // Looks in the table at each call, so a test can still add a type before it adds the unit.
        stub["GetTriggered"] = arguments => _parts[((TriggeredAbilityConfigId)arguments[0]!).AbilityType];
        _cache = new(KalnCore.Placeholder.Of<IEffectsDatabase>(), abilities);
    }

    private static ITriggeredAbility Part(AbilityPriority priority)
    {
        var part = Fake.Of<ITriggeredAbility>(out var stub);
        stub["get_Priority"] = _ => priority;
        return part;
    }

    private IEntity Unit(params TriggeredAbilityType[] abilities)
    {
        var component = new TriggeredAbilityComponent();
        foreach (var ability in abilities) component.Add(new TriggeredAbilityConfigId(ability), new AbilityState(1));
        return _match.Add(component);
    }

    private string Order()
    {
        using var triggered = _cache.GetActiveTriggeredAbilitiesAndEffects();
        return string.Join(' ', triggered.Select(entry => $"{((SortedTriggeredAbility)entry).Entity.Id}{entry}"));
    }

    [Fact]
    public void TheUrgentComeFirstAndOthersAsTheyWereAdded()
    {
        _cache.AddEntity(Unit(Normal));
        _cache.AddEntity(Unit(Normal, Early));
        // Unit 2 came last, yet the early part of its Parry leads; the three normal parts keep the
        // order of adding.
        Assert.Equal("2Parry 1Bounce 2Bounce 2Parry", Order());
    }

    [Fact]
    public void ARefreshAddsOnlyWhatIsMissing()
    {
        var unit = Unit(Normal);
        _cache.AddEntity(unit);
        unit.GetComponent<TriggeredAbilityComponent>().Add(new TriggeredAbilityConfigId(Early), new AbilityState(1));
        // The second pass finds nothing missing and must not list a part twice.
        for (int i = 0; i < 2; i++) _cache.RefreshEntity(unit);
        Assert.Equal("1Parry 1Bounce 1Parry", Order());
        _cache.RemoveTriggered(unit, Early);
        Assert.Equal("1Bounce", Order());
        _cache.RemoveEntity(unit);
        Assert.Equal("", Order());
    }

    [Fact]
    public void SimulatedAbilitiesAreRemovedAndAddedAgainOnce()
    {
        var simulated = Enum.GetValues<TriggeredAbilityType>().First(StaticBattleRules.TriggeredAbility.ShouldBeSimulated);
        _parts[simulated] = [Part(AbilityPriority.Normal)];
        var unit = Unit(simulated);
        _cache.AddEntity(unit);
        _cache.RemoveTriggered(unit, simulated);
        Assert.Equal(0, Count());
        // The component still holds the ability after its removal from the cache, which is why a
        // refresh brings it back.
        _cache.RefreshEntity(unit);
        Assert.Equal(1, Count());

        int Count()
        {
            using var abilities = _cache.GetSimulatedActiveTriggeredAbilities();
            return abilities.Count;
        }
    }
}
