/*
 * Turns an AbilityTestConfiguration into a battle and then carries out its steps in a running
 * match. CreateConfiguration lets the game content create a battle, replaces its board, players
 * and predefined units, merges the changed ability numbers and queues one message per unit as a
 * starting action. An instance wraps the runner of such a battle, and Run translates a step into
 * an input message, a call of the operation processor or a change of components. Steps name units
 * by their tile. Need resolves these tiles and remembers the result in _last, so earlier steps
 * influence which unit a later step finds.
 */
using KalnCore;

namespace KalnBattle;

/// <summary>The game content that test battles need.</summary>
public interface ITestBattleContent
{
    /// <summary>Creates a battle like the game does, with the rules, abilities and tiles for these units.</summary>
    BattleConfiguration CreateBattle(IReadOnlyList<string> own, IReadOnlyList<string> others);

    /// <summary>The configured values of an ability; null when it has none.</summary>
    AbilityConfiguration? GetAbility(string name);
}

/// <summary>Runs the steps of an <see cref="AbilityTestConfiguration"/>. Units of both sides can act at any time. All steps send messages, so that they can be displayed and recorded.</summary>
/// <param name="test">The test, for steps that add its units again.</param>
public sealed class TestBattle(KalnRunner runner, AbilityTestConfiguration? test = null)
{
    /// <summary>
    /// Forever is the duration of tile effects and Deadly the damage of a Kill step. Configure uses
    /// the other two for units whose content has no health or damage.
    /// </summary>
    private const int Forever = int.MaxValue, Deadly = 1000000, HealthOfSummons = 50, DamageOfSummons = 5;

    /// <summary>
    /// These must match the ids in SampleBattle.CreatePlayers, because the wave of units and the
    /// search for the other machine depend on them.
    /// </summary>
    private static readonly PlayerId _first = (PlayerId)0, _second = (PlayerId)1;

    /// <summary>The last unit that acted from each tile. So a unit that has hidden since then can still be found.</summary>
    private readonly Dictionary<(int, int), IEntity> _last = [];

    /// <summary>
    /// Read anew on each access, so that a lookup after a step sees the current state of the match.
    /// </summary>
    private IMatchState State => runner.Match.GetState();

    /// <exception cref="ArgumentException">A unit belongs to a team without a player, or there is no board.</exception>
    public static BattleConfiguration CreateConfiguration(AbilityTestConfiguration test, ITestBattleContent content)
    {
        // The content chooses rules, abilities and tiles by these ids, so they are needed here
        // although the predefined units of the result are cleared below.
        var battle = content.CreateBattle(IdsOf(own: true), IdsOf(own: false));
        (battle.Board, battle.SpawnPointSetIndex) = ((test.Board ?? throw new ArgumentException("A test battle needs a board")).GetBattleConfigVersion(), 0);
        // The index above is 0, so the board needs at least one set, even an empty one, for it to
        // point to something.
        if (battle.Board.SpawnPointSets.Count == 0) battle.Board.SpawnPointSets.Add(new());
        (battle.PredefinedUnits, battle.PredefinedMachines, battle.BossUnit, battle.UnitModifiers) = ([], [], null, []);
        (battle.IsTestBattle, battle.UseGroupForAddUnit, battle.DisableRandomness) = (true, true, test.Options.DisableRandomness);
        (battle.DefaultActiveAbility, battle.GameMode) = (test.Options.DefaultAttackAbility, test.Options.GameMode);
        (battle.Damage.AllowOverkill, battle.Damage.OverkillDmgPctOfHealth) = (test.Options.EnableOverkill, test.Options.OverkillDmgPctOfHealth);
        (battle.Player, battle.EnvironmentAbilities) = (SampleBattle.CreatePlayers(), new());
        // Must follow the assignment of Player and EnvironmentAbilities above, because it adds to
        // both. Done earlier, its additions would be overwritten.
        if (test.Options.EnvironmentAbility is not TriggeredAbilityType.None and var ability) AddEnvironmentAbility(battle, ability, test);
        // The whole wave belongs to the second player, in tier 0 and as one group. An id that is
        // listed twice gives two entries, unlike in IdsOf, where duplicates are dropped.
        battle.UnitSpawningOverTime = new()
        {
            Tiers = new() { [0] = new() { [_second] = new() { ToSpawn = test.UnitsToSpawnInWave.ConvertAll(id => new UnitSpawningOverTimeConfiguration.UnitToSpawn { UnitId = id, Group = 1 }) } } },
        };
        // Reads the units from the test and not from battle.Units, so it does not depend on
        // Configure.
        AddNumbers(battle.Abilities, test, content);
        foreach (var unit in test.PredefinedUnits)
        {
            // Must come before the message of the same unit is queued. Configure takes a queued
            // AddUnitMessage with this id as the sign that the values are set, so in the opposite
            // order it would return at once and leave them unset.
            Configure(battle, unit);
            battle.StartingActions.Add(GetAddUnitMessageForPredefinedUnit(battle, unit));
        }
        // The messages are only stored in StartingActions here; no unit has been placed yet.
        return battle;

        // Team1_Default is the own side, and any other team counts as the others. The wave joins
        // only the others, because it belongs to the second player.
        List<string> IdsOf(bool own) =>
        [
            .. test.PredefinedUnits.Where(unit => own == (unit.TeamPlayerIndex.Unfold().TeamId == TeamId.Team1_Default)).Select(unit => unit.UnitId!)
                .Concat(own ? [] : test.UnitsToSpawnInWave).Distinct(),
        ];
    }

    /// <summary>
    /// Enters the ability in one of two lists, depending on its kind, and then adds the players
    /// that it requires. These go into both TurnOrder and Players of the battle.
    /// </summary>
    private static void AddEnvironmentAbility(BattleConfiguration battle, TriggeredAbilityType ability, AbilityTestConfiguration test)
    {
        if (StaticBattleRules.TriggeredAbility.IsEnhancementAbility(ability))
        {
            // The enhancement targets only the id of the first predefined unit, so the order of
            // the units in the test matters.
            var target = test.PredefinedUnits.FirstOrDefault()?.UnitId ?? "";
            battle.EnvironmentAbilities.EnhancementsEnvironmentAbilities = [new() { ConfigId = new(ability), Targets = [new() { Target = target, Stack = 1 }] }];
        }
        else battle.EnvironmentAbilities.EnvironmentAbilities = [new() { ConfigId = new(ability), PlayerId = ability == TriggeredAbilityType.EnvFactionSummons ? _second : null }];
        // An ability that requires no players gives null here, and the loop then does nothing.
        foreach (var needed in StaticBattleRules.TriggeredAbility.GetPlayerRequiredByAbility(ability) ?? [])
        {
            // Ids have no gaps, so the count is the next free one. Beside the two human players,
            // the first added player gets id 2 and the name "Ability-2", the next one id 3.
            var number = battle.Player.Players.Count;
            var id = (PlayerId)number;
            // The place of the first player of the same team, or -1 if the order does not matter
            // or the team has no player yet. With the turn order 0, 1 and a requirement for the
            // team of player 1, this gives 1 and the new order 0, 2, 1. With -1 the new player
            // goes to the end: 0, 1, 2.
            var before = needed.Order == AbilityPlayerRequirementOrder.BeforeExistingPlayerInTeam ? battle.Player.TurnOrder.FindIndex(other => battle.Player.Players[other].TeamId == needed.TeamId) : -1;
            battle.Player.TurnOrder.Insert(before < 0 ? battle.Player.TurnOrder.Count : before, id);
            // Each id in TurnOrder needs its entry in Players before the next round, because the
            // search above looks up the ids by key.
            battle.Player.Players.Add(id, new() { Name = $"Ability-{number}", PlayerType = PlayerType.AI, TeamId = needed.TeamId });
        }
    }

    /// <summary>
    /// Works in two rounds. First it fetches abilities that the test mentions but the battle lacks
    /// from the content, by the name of their type. Then it applies the changes of the test. The
    /// order matters, because Merge starts from the known values, and a change would otherwise lose
    /// those that it does not mention.
    /// </summary>
    private static void AddNumbers(AbilitiesConfiguration abilities, AbilityTestConfiguration test, ITestBattleContent content)
    {
        // Steps count as well as units, because a step can use an ability that no unit lists.
        // Entries that the battle already has are kept, and a type for which the content returns
        // null is skipped.
        foreach (var type in test.Actions.Select(action => action.Ability).Concat(test.PredefinedUnits.SelectMany(unit => unit.AdditionalAbility.Append(unit.Ability))))
            if (type != ActiveAbilityType.None && !abilities.ActiveAbilities.ContainsKey(type) && content.GetAbility(type.ToString()) is { } known) abilities.Add(type, known);
        // A trait can work through a triggered ability, which then needs its numbers too. OfType
        // drops the traits for which the lookup gives null.
        var ofTraits = test.PredefinedUnits.SelectMany(unit => unit.Traits).Select(StaticBattleRules.Trait.GetTriggeredAbility).OfType<TriggeredAbilityType>();
        foreach (var type in test.PredefinedUnits.SelectMany(unit => unit.AdditionalPassive.Append(unit.Passive)).Append(test.Options.EnvironmentAbility).Concat(ofTraits))
            if (type != TriggeredAbilityType.None && !IsKnown(type) && content.GetAbility(type.ToString()) is { } known) Add(type, known);
        // The result of Merge is a new object, so it has to be stored again under the same type.
        foreach (var changed in test.ActiveAbilityConfigs ?? []) abilities.Add(changed.Ability, Merge(abilities.GetActive(changed.Ability), changed.Config));
        foreach (var changed in test.PassiveAbilityConfigs ?? [])
            Add(changed.Ability, Merge(IsOfBoard(changed.Ability) ? abilities.GetEnvironmentAbility(changed.Ability) : abilities.GetPassive(changed.Ability), changed.Config));
        // Traits are not merged. If the test gives one value of a trait, the added configuration
        // holds that one alone.
        foreach (var changed in test.TraitConfigs ?? []) abilities.Add(changed.Trait, changed.Config.GenerateAbilityConfig());

        // Abilities of the board and those of units are kept in separate collections, so this must
        // look where Add would store the type.
        bool IsKnown(TriggeredAbilityType type) => IsOfBoard(type) ? abilities.EnvironmentAbilities.ContainsKey(type) : abilities.PassiveAbilities.ContainsKey(type);

        void Add(TriggeredAbilityType type, AbilityConfiguration configuration)
        {
            if (IsOfBoard(type)) abilities.AddEnvironmentAbility(type, configuration);
            else abilities.Add(type, configuration);
        }

        static bool IsOfBoard(TriggeredAbilityType type) => StaticBattleRules.TriggeredAbility.IsEnvironmentAbility(type);
    }

    /// <summary>Merges the changes into a copy, so that the game content stays unchanged.</summary>
    private static AbilityConfiguration Merge(AbilityConfiguration known, AbilityTestConfig changes)
    {
        AbilityConfiguration merged = new(known), added = changes.GenerateAbilityConfig();
        // Only the keys in the changes are written. If 20 and 10 are known for two constants and
        // the test gives 50 for the first, the result is 50 and 10.
        foreach (var (key, levels) in added.Variables) merged.Add(key, levels);
        foreach (var (key, value) in added.Constants) merged.Add(key, value);
        // None counts as not given, so the known range type stays.
        if (added.AttackRangeType != AttackRangeType.None) merged.AttackRangeType = added.AttackRangeType;
        return merged;
    }

    /// <summary>Sets the values of a unit. When several units have the same id, those of the first one count.</summary>
    private static void Configure(BattleConfiguration battle, PredefinedAbilityUnit unit)
    {
        // The values belong to the id and not to the single unit. If two units share an id and
        // give 100 and 200 as their health, both have 100.
        if (battle.StartingActions.Exists(action => action is AddUnitMessage added && added.UnitId == unit.UnitId)) return;
        var configuration = battle.Units.Find(known => known.Id == unit.UnitId);
        // A test can use an id that the content does not know. The new configuration joins the
        // battle at once, and the code below fills the same object.
        if (configuration == null) battle.Units.Add(configuration = new() { Id = unit.UnitId!, VisualId = unit.UnitId, QuestUnitId = unit.UnitId });
        // The additional abilities alone do not count here. They have an effect only if the unit
        // gives its own stats or sets one of these two.
        var hasOther = unit.Ability != ActiveAbilityType.None || unit.Passive != TriggeredAbilityType.None;
        if (!unit.TakeStatsFromConfig || hasOther)
        {
            // Both lists are replaced together. A content unit for which only Ability is set
            // therefore loses its passive abilities too, unless AdditionalPassive names some. The
            // main ability comes first, and None is left out.
            configuration.ActiveAbilities = [.. unit.AdditionalAbility.Prepend(unit.Ability).Where(ability => ability != ActiveAbilityType.None)];
            configuration.PassiveAbilities = [.. unit.AdditionalPassive.Prepend(unit.Passive).Where(ability => ability != TriggeredAbilityType.None)];
        }
        // This matters for machines with the values of the content, because the union below keeps
        // the trait. For other machines the whole list is set anew further down.
        if (unit.IsMachine && !unit.Traits.Contains(UnitTrait.MachineOfWar)) configuration.Traits = [.. configuration.Traits, UnitTrait.MachineOfWar];
        if (unit.TakeStatsFromConfig)
        {
            // Summon is removed only from the traits of the content. The filter runs before the
            // union, so a test that lists Summon itself still gets it. Union also drops
            // duplicates.
            configuration.Traits = [.. configuration.Traits.Where(trait => trait != UnitTrait.Summon).Union(unit.Traits)];
            // Summoned units have no health of their own, because their summoner's ability sets it.
            if (configuration.Health < 1) (configuration.Health, configuration.Damage) = (HealthOfSummons, configuration.Damage < 1 ? DamageOfSummons : configuration.Damage);
            // Armour, chances, weapons and faction stay those of the content, so the fields of the
            // test that are read below have no effect on such a unit.
            return;
        }
        // From here on the values of the test replace those of the content, even for a known id.
        // The number of members is raised to at least 1, so 0 gives a unit with one member.
        configuration.Traits = unit.IsMachine ? [.. unit.Traits, UnitTrait.MachineOfWar] : [.. unit.Traits];
        (configuration.Health, configuration.RemainingHealth, configuration.Damage, configuration.Movement) = (unit.Health, null, unit.Attack, unit.Movement);
        (configuration.NumberOfMembers, configuration.Armor, configuration.FixedArmor) = (Math.Max(1, unit.NrOfMembers), unit.Armor, unit.FixedArmor);
        (configuration.CritChance, configuration.CritDamage, configuration.BlockChance, configuration.BlockDamage) = (unit.CritChance, unit.CritDamage, unit.BlockChance, unit.BlockDamage);
        (configuration.DamageType, configuration.ArmorType, configuration.Faction) = (DamageType.Physical, DamageType.Physical, unit.FactionId);
        // A melee weapon has null as its range, whatever its Range field says. If the damage rules
        // of the battle have no profile for the type, a new one is created, so that the weapon
        // still has a profile.
        configuration.Weapons = unit.Weapons.ConvertAll(weapon => new WeaponProfile
        {
            DamageProfileType = weapon.DamageProfile, Hits = weapon.Hits, Range = weapon.IsMelee ? null : weapon.Range,
            DamageProfile = battle.Damage.GetDamageProfile(weapon.DamageProfile).Value ?? new(weapon.DamageProfile, 1, null),
        });
    }

    /// <summary>
    /// Serves the starting actions and also the step AddPredefinedUnit. A unit that is added in the
    /// middle of a battle thus has InitialOperations as its source too.
    /// </summary>
    public static IInputMessage GetAddUnitMessageForPredefinedUnit(BattleConfiguration battle, PredefinedAbilityUnit unit)
    {
        // Only the team decides who the owner is; the unit's player index within the team is not
        // passed on.
        var owner = battle.Player.FindPlayerConfigByTeam(unit.TeamPlayerIndex.Unfold().TeamId)?.Id ?? throw new ArgumentException($"{unit.UnitId} belongs to {unit.TeamPlayerIndex}, which has no player");
        // A machine gets no position, so Col and Row are not read for it. The tiles of a unit
        // start with its main one: 3/4 with the further tile 4/4 gives 3/4, 4/4.
        return unit.IsMachine ? new AddMachineMessage(unit.UnitId!, owner) : new AddUnitMessage(unit.UnitId!, owner, unit.Col, unit.Row)
        {
            UnitFeetPositions = [new(unit.Col, unit.Row), .. unit.OtherFeetPositions.Select(foot => new Position(foot.Col, foot.Row))], SpawnSource = SpawnSource.InitialOperations, IsBoss = unit.IsBoss,
        };
    }

    /// <summary>
    /// Null means that the tile is empty. A tile that is not on the board leads to an exception
    /// instead.
    /// </summary>
    public IEntity? GetUnitAt(TestBattleActionTile place) => GetTileAt(place).GetUnit(State);

    /// <summary>Carries out a step that affects the battle.</summary>
    /// <returns>False for steps that only the display can carry out, such as waiting.</returns>
    /// <exception cref="InvalidOperationException">The step needs a unit on a tile that is empty.</exception>
    public bool Run(TestBattleAction action)
    {
        switch (action.Type)
        {
            case TestBattleActionType.Move:
                var mover = Need(action.From);
                // GetFeet gives all tiles that the unit covers at the target, so a large unit
                // moves as a whole.
                Apply(new MoveUnitMessage(mover.Id, GetFeet(mover, action.To!), skipFlags: false));
                return true;
            case TestBattleActionType.Fly:
                var flier = Need(action.From);
                Apply(new CheatMoveUnitMessage(flier.Id, GetFeet(flier, action.To!), fly: true));
                return true;
            case TestBattleActionType.Attack:
                var attacker = Need(action.From);
                // Without this flag a unit that has finished its turn can attack again, so a test
                // can show several attacks in a row.
                RemoveFlagFromUnit(attacker, UnitFlag.TurnFinished);
                // The ability is the normal attack of the unit, and action.Ability is not read.
                // Without a target the step only logs an error, but still returns true.
                if (GetUnitAt(action.To!) != null) Use(attacker, action.To!, attacker.GetNormalAttackType());
                else QMLogger.LogError("Caster or target not found for attack!");
                return true;
            case TestBattleActionType.Ability:
                // Unlike Attack, this leaves the flags of the unit alone and accepts an empty tile
                // as its target.
                Use(Need(action.From), action.To!, action.Ability);
                return true;
            case TestBattleActionType.AbilityToTile:
                // Does not go through Use, because that would prefer a unit on the tile.
                Apply(new ActiveAbilityMessage(Need(action.From).Id, GetTileAt(action.To!).Id, action.Ability, skipFlags: false));
                return true;
            case TestBattleActionType.MachineAbility:
                // The machine is that of the player whose turn it is, so a SkipTurn before this
                // step changes which machine acts.
                Use(MachineOf(State.GetCurrentPlayer()), action.To!, action.Ability);
                return true;
            case TestBattleActionType.MachineOnMachineAbility:
                Apply(new ActiveAbilityMessage(MachineOf(State.GetCurrentPlayer()).Id, GetOtherMachine().Id, action.Ability, skipFlags: false));
                return true;
            case TestBattleActionType.MachineDamage:
                // Amount is the chance of destruction here, not the damage.
                Apply(new MachineDamageMessage { CasterId = Need(action.From).Id, TargetId = GetOtherMachine().Id, Hits = 1, DestroyChance = action.Amount });
                return true;
            case TestBattleActionType.DestroyMachine:
                Apply(new DestroyMachineMessage(GetOtherMachine().Id));
                return true;
            case TestBattleActionType.AddMachineEffect:
                // The message for tile effects also serves machines and units; only the id decides
                // who gets the effect. Here and for units Amount is the duration, while effects on
                // tiles last Forever.
                Apply(new AddTileEffectMessage(MachineOf(State.GetCurrentPlayer()).Id, action.Effect, action.Amount));
                return true;
            case TestBattleActionType.SkipTurn:
                Apply(new EndTurnMessage());
                return true;
            case TestBattleActionType.SetHealth:
                // Health is read from Points, but SetStat reads Amount. A step that fills the
                // wrong one of them sends 0.
                Apply(new ModifyStatMessage(Need(action.UnitAt).Id, StatType.Health, action.Points));
                return true;
            case TestBattleActionType.SetStat:
                Apply(new ModifyStatMessage(Need(action.UnitAt).Id, action.Stat, action.Amount));
                return true;
            case TestBattleActionType.AddTileEffect:
                Apply(new AddTileEffectMessage(GetTileAt(action.To!).Id, action.TileEffect, Forever));
                return true;
            case TestBattleActionType.AddUnitEffect:
                Apply(new AddTileEffectMessage(Need(action.To).Id, action.Effect, action.Amount));
                return true;
            case TestBattleActionType.SetParent:
                SetParent(Need(action.UnitAt), Need(action.To));
                return true;
            case TestBattleActionType.Kill:
                Apply(new KillUnitMessage(Need(action.To).Id, Deadly));
                return true;
            case TestBattleActionType.DirectDamage:
                Apply(new DirectDamageMessage { CasterId = Need(action.From).Id, TargetId = Need(action.To).Id, Damage = action.Amount });
                return true;
            case TestBattleActionType.AbilityDamage:
                Apply(new AbilityDamageMessage { CasterId = Need(action.From).Id, TargetId = Need(action.To).Id, Damage = action.Amount, Hits = 1 });
                return true;
            case TestBattleActionType.Flee:
                Apply(new FleeMessage { ActorId = Need(action.From).Id, attackingUnitId = Need(action.To).Id });
                return true;
            case TestBattleActionType.Remove:
                Apply(new RemoveUnitMessage { UnitId = Need(action.UnitAt).Id });
                return true;
            case TestBattleActionType.Resurrect:
                // A dead unit no longer stands on its tile, so Need finds it through _last. It
                // must therefore have been used in an earlier step with this tile, and no other
                // unit may stand there now.
                var dead = Need(action.From);
                Apply(new ResurrectUnitMessage { UnitId = dead.Id, HealType = HealType.Any, TileId = GetTileAt(action.To!).Id, Health = dead.GetStat(StatType.Health, StatPart.Initial) });
                return true;
            case TestBattleActionType.Summon:
                var parent = Need(action.From);
                // The summoned unit joins the original player of its parent, even if another
                // player controls the parent at the moment.
                Apply(new AddUnitMessage(action.UnitId!, parent.GetOriginalPlayerId(State), action.To!.Col, action.To.Row) { ParentId = parent.Id });
                return true;
            case TestBattleActionType.AddPredefinedUnit:
                // Searches the list of the test by the starting tile, not the board. Without a
                // match nothing is added, and the step still counts as carried out.
                if (GetPredefinedUnitAt(action.UnitAt!.Col, action.UnitAt.Row) is { } unit) Apply(GetAddUnitMessageForPredefinedUnit(runner.Configuration!, unit));
                return true;
            case TestBattleActionType.ResetAbility:
                Apply(new ResetActiveAbilityMessage(Need(action.UnitAt).Id));
                return true;
            case TestBattleActionType.Displace:
                // This step calls the operation directly instead of sending an input message, so
                // it has to open a phase itself. The cast requires that the runner uses an
                // InputMessageProcessor.
                var pushed = Need(action.From);
                ((InputMessageProcessor)runner.InputProcessor).RunPhase(PhaseType.Cheat, () => runner.OperationProcessor.DisplaceUnit(
                    pushed, pushed, DisplaceDirection.Direct, applyKnockbackDamage: false, [GetTileAt(action.To!)], KalnVector.ZERO, null));
                return true;
            // Reached by Wait, RotateTo, RepeatAll, RestartBattle, SetStatInView and
            // RotateTowards. A missing unit is reported by an exception, so false does not stand
            // for a failed step.
            default: return false;
        }
    }

    /// <summary>
    /// Compares only the main tile, not OtherFeetPositions. Without a test or a match it logs a
    /// warning and returns null.
    /// </summary>
    public PredefinedAbilityUnit? GetPredefinedUnitAt(int col, int row)
    {
        var unit = test?.PredefinedUnits.Find(it => (it.Col, it.Row) == (col, row));
        if (unit == null) QMLogger.LogWarning($"AbilityAnimationTest: Cannot find predefined unit at {col}/{row}", LogTopic.Units);
        return unit;
    }

    /// <summary>Uses the ability on the unit on the tile, or on the tile itself when it is empty.</summary>
    private void Use(IEntity caster, TestBattleActionTile target, ActiveAbilityType ability) =>
        Apply(new ActiveAbilityMessage(caster.Id, (GetUnitAt(target) ?? GetTileAt(target)).Id, ability, skipFlags: false));

    private void Apply(IInputMessage message) => runner.Apply(new TestContainerMessage(message));

    /// <summary>
    /// Prefers the unit on the tile, then the one last found for this tile, then a living unit that
    /// is on no tile. The result is stored again under the tile. If a unit acts from 2/3 and then
    /// hides, the next step from 2/3 still finds it. If another unit has moved there since, that
    /// one is taken and replaces the entry.
    /// </summary>
    private IEntity Need(TestBattleActionTile? place) => _last[(place!.Col, place.Row)] =
        GetUnitAt(place) ?? _last.GetValueOrDefault((place.Col, place.Row)) ?? FindAbsent() ?? throw new InvalidOperationException($"Can not find unit at {place}");

    /// <summary>The first unit that is not on the board at the moment.</summary>
    private IEntity? FindAbsent() => State.GetPool(EntityPool.AliveUnits).FirstOrDefault(unit => unit.GetTiles(State).Count == 0);

    private IEntity GetTileAt(TestBattleActionTile place) => State.GetTileAt(place.Col, place.Row) ?? throw new InvalidOperationException($"There is no tile {place}");
    private List<Position> GetFeet(IEntity unit, TestBattleActionTile place) => unit.GetUnitPositionAtTile(GetTileAt(place), State).Tiles!.ConvertAll(tile => tile.TileToPosition());
    /// <summary>
    /// Depends on whose turn it is: for the first player it is the machine of the second, for any
    /// other player that of the first.
    /// </summary>
    private IEntity GetOtherMachine() => MachineOf(State.GetPlayer(State.GetCurrentPlayerId() == _first ? _second : _first));
    private IEntity MachineOf(IEntity? player) => State.Get(player.GetPlayerComponent()!.MachineId) ?? throw new InvalidOperationException("The player has no machine");

    // Direct changes without a message, which are neither displayed nor recorded

    /// <summary>Sets the maximum health and restores all of it.</summary>
    public static void SetUnitMaxHealth(IEntity unit, int health) => unit.GetComponent<HealthComponent>().Initialize(health);
    public static void AddFlagToUnit(IEntity unit, UnitFlag flag) => unit.GetComponent<UnitFlagsComponent>().Add(flag);
    public static void RemoveFlagFromUnit(IEntity unit, UnitFlag flag) => unit.GetComponent<UnitFlagsComponent>().Remove(flag);
    public static void AddTraitToUnit(IEntity unit, UnitTrait trait) => unit.GetComponent<UnitComponent>().Traits.Add(trait);
    public static void RemoveTraitFromUnit(IEntity unit, UnitTrait trait) => unit.GetComponent<UnitComponent>().Traits.Remove(trait);

    /// <summary>
    /// The link is stored on both sides, in the child and in the parent, and the two must agree.
    /// The traits change too, so that the child counts as a summoned unit and no longer as a hero.
    /// </summary>
    private static void SetParent(IEntity child, IEntity parent)
    {
        RemoveTraitFromUnit(child, UnitTrait.Hero);
        AddTraitToUnit(child, UnitTrait.Summon);
        child.GetComponent<ChildComponent>().ParentId = parent.Id;
        parent.GetComponent<ParentComponent>().ChildrenIds.Add(child.Id);
    }
}
