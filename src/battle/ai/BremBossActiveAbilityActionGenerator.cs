namespace KalnBattle.AI;

/// <summary>Chooses the ability that a boss uses. The abilities are not compared with each other: the first one in a fixed order that has any use is taken.</summary>
/// <param name="abilityTypes">Whether the boss may use an ability.</param>
public sealed class BremBossActiveAbilityActionGenerator(Func<ActiveAbilityType, bool> abilityTypes, AiServices services) : AActionGenerator
{
    private const int FirstPriority = 100;

    private static readonly ActiveAbilityType[] _abilitiesToRandomize =
        [ActiveAbilityType.TheWailingDoomSweeps, ActiveAbilityType.TheWailingDoomStrikes, ActiveAbilityType.TheWrathOfUlveshUnleashed];

    /// <summary>The abilities of one group are compared with each other; the groups are tried one after the other.</summary>
    private static readonly ActiveAbilityType[][] _abilityOrder =
    [
        [ActiveAbilityType.DeathScream],
        [ActiveAbilityType.UnparalleledFerocity],
        [ActiveAbilityType.LivingBatteringRam],
        [ActiveAbilityType.Catalyst],
        [ActiveAbilityType.SpawnSkitterlings],
        [ActiveAbilityType.SpawnSkitterlings2],
        [ActiveAbilityType.SpawnSkitterlings3],
        [ActiveAbilityType.CallGnawerSwarms],
        [ActiveAbilityType.CallGnawerSwarms2],
        [ActiveAbilityType.CallGnawerSwarms3],
        [ActiveAbilityType.AlphaWarrior],
        [ActiveAbilityType.SpiritLeech],
        [ActiveAbilityType.BreathOfSilence],
        [ActiveAbilityType.AnnihilatorBeam],
        [ActiveAbilityType.MyWillBeDone],
        [ActiveAbilityType.TargetingProtocols],
        [ActiveAbilityType.HereWeCome],
        [ActiveAbilityType.NeedsMorePokka],
        [ActiveAbilityType.DaGreatHurrok],
        [ActiveAbilityType.UnstoppableMomentumReworked],
        [ActiveAbilityType.TheLantern],
        [ActiveAbilityType.RevitalizingMalignancy],
        [ActiveAbilityType.Shamblors],
        [ActiveAbilityType.ArmouredMight_Move],
        [ActiveAbilityType.GunnersKillOnSight],
        [ActiveAbilityType.PoundThemToDust],
        [ActiveAbilityType.TovrenHalsk_NormalAttack],
        [ActiveAbilityType.BasiliskBarrage],
        [ActiveAbilityType.PsychicMaelstrom],
        _abilitiesToRandomize,
        [ActiveAbilityType.Brem_StoopingFalcon],
        [ActiveAbilityType.Executioner],
        [ActiveAbilityType.ZavrithsFirestorm],
        [ActiveAbilityType.TreasonOfZavrith],
        [ActiveAbilityType.ArcScourge],
        [ActiveAbilityType.SolarAtomizer],
        [ActiveAbilityType.ShroudPsalm],
        [ActiveAbilityType.InvocationOfMachineVengeance],
    ];

    public override IEnumerator<UnitAction?> GenerateActions(
        IEntity unit, UnitPosition startPosition, List<UnitPosition> positions, UtilityDefinition? overrideUtility)
    {
        if (unit.HasFlag(UnitFlag.ActiveAbilityUsed)) yield break;
        var bucket = new Bucket<UnitAction>();
        int priority = FirstPriority;
        foreach (var group in GetUnitAbilitiesInOrder(unit.GetComponent<ActiveAbilityComponent>()))
        {
            var groupBucket = new Bucket<UnitAction>();
            foreach (var type in group)
            {
                using var steps = MergeAbilityIntoBucket(unit, positions, type, groupBucket);
                while (steps.MoveNext()) yield return null;
            }
            bucket.AddBucket(priority--, groupBucket);
        }
        yield return bucket.ChooseAction()?.Content;
    }

    /// <summary>A generator for the best use of this ability alone, even if the boss has used an ability already.</summary>
    public IActionGenerator For(ActiveAbilityType abilityType) => new SingleAbilityActionGenerator(this, abilityType);

    /// <summary>Adds the best use of the ability to the bucket. The enumerator has to be stepped to its end; its values have no meaning.</summary>
    private IEnumerator<UnitAction?> MergeAbilityIntoBucket(IEntity unit, List<UnitPosition> positions, ActiveAbilityType type, Bucket<UnitAction> bucket)
    {
        if (!abilityTypes(type) || unit.GetComponent<ActiveAbilityComponent>().GetOrNull(type) is not { } ability || !CanAbilityBeUsed(unit, ability))
            yield break;
        var playbook = services.PlaybookDatabase.LoadPlaybook(type, fallbackToDefault: true)!;
        // A search that was broken off leaves its caches behind.
        playbook.ResetCaches();
        if (!playbook.ShouldEvaluate(unit) || !playbook.ShouldEvaluate(unit, positions)) yield break;
        foreach (var position in positions)
        {
            if (!playbook.ShouldEvaluate(unit, position, positions)) continue;
            if (playbook.Evaluate(unit, position, null) is { } uses) bucket.Merge(uses);
            yield return null;
        }
        playbook.ResetCaches();
    }

    /// <summary>The abilities in the order in which they are tried. Every call draws random numbers if the boss has one of the abilities to randomize.</summary>
    public List<List<ActiveAbilityType>> GetUnitAbilitiesInOrder(ActiveAbilityComponent activeAbilities)
    {
        var abilities = activeAbilities.Abilities;
        List<List<ActiveAbilityType>> groups = [];
        HashSet<ActiveAbilityType> placed = [];
        foreach (var order in _abilityOrder)
        {
            List<ActiveAbilityType> group = [.. order];
            if (ShouldRandomizeOrder(order, abilities)) group.Shuffle(services.Random);
            group.RemoveAll(type => !abilities.Contains(type));
            if (group.Count == 0) continue;
            groups.Add(group);
            placed.UnionWith(group);
        }
        List<ActiveAbilityType> comparable = [];
        foreach (var ability in abilities)
        {
            if (placed.Contains(ability.AbilityName)) continue;
            if (PlaybookRegistrations.All.IsComparable(ability.AbilityName)) comparable.Add(ability.AbilityName);
            else groups.Add([ability.AbilityName]);
        }
        if (comparable.Count > 0) groups.Add(comparable);
        return groups;
    }

    /// <summary>Whether the unit has one of these abilities, and their order is random.</summary>
    public static bool ShouldRandomizeOrder(IEnumerable<ActiveAbilityType> activeAbilityTypes, ActiveAbilityKeyedCollection unitAbilities) =>
        activeAbilityTypes.Any(type => unitAbilities.Contains(type) && _abilitiesToRandomize.Contains(type));

    private sealed class SingleAbilityActionGenerator(BremBossActiveAbilityActionGenerator generator, ActiveAbilityType abilityType) : IActionGenerator
    {
        public IEnumerator<UnitAction?> GenerateActions(
            IEntity unit, UnitPosition startPosition, List<UnitPosition> positions, UtilityDefinition? overrideUtility)
        {
            var bucket = new Bucket<UnitAction>();
            using var steps = generator.MergeAbilityIntoBucket(unit, positions, abilityType, bucket);
            while (steps.MoveNext()) yield return null;
            yield return bucket.ChooseAction()?.Content;
        }
    }
}
