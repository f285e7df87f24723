/*
 * Builds battles from units it makes up itself, so that abilities can be fought with one plain set
 * of values. The constructor runs once per unit level: it fills the ability table first, sorts the
 * passive abilities, and then makes the units, because the passives of a unit depend on that
 * sorting. Create hands the same table and unit list to each configuration and draws only the
 * board and the two line-ups from the seed. The units that make up a line-up come from the roster,
 * which holds just those with an active ability.
 */
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace Kaln;

/// <summary>Battles between invented units: one unit for each active ability, with some passive ones. All abilities get the same plain values.</summary>
public sealed class BuiltInBattles : IBattleSource
{
    /// <summary>
    /// Side is both the number of units a player gets and the number of spawn points per side, so
    /// the two stay equal. Spawn columns start at 2, so 2 + Side must not exceed Size.
    /// </summary>
    private const int Size = 9, Side = 5, PassivesEach = 2;
    /// <summary>
    /// The id "1" equals the text that each constant gets in the constructor, so a unit id read
    /// from those constants names this unit.
    /// </summary>
    private const string Recruit = "1", Decoy = "decoy", TestSummon = "default";

    private static readonly PlayerId[] _players = [(PlayerId)0, (PlayerId)1];
    /// <summary>
    /// These are matched as case-sensitive parts of an ability's name, so a short word such as
    /// "Ice" also catches longer names that contain it.
    /// </summary>
    private static readonly string[] _tileWords = ["Trench", "Cover", "Bush", "Shrub", "Tile", "PowerUp", "Vines", "Ice", "Swamp", "FirstAid", "Battlefield"];

    private readonly AbilitiesConfiguration _abilities = new();
    private readonly List<UnitConfiguration> _units = [];

    /// <summary>The units that can be placed on a board; summoned ones are not among them.</summary>
    private readonly List<string> _roster = [];

    public BuiltInBattles(int level)
    {
        var ones = new AbilityConfiguration();
        // The values rise with their place in the list: the first is 1 and the fifteenth is 15.
        foreach (var variable in Enum.GetValues<AbilityVariableType>()) ones.Add(variable, Enumerable.Range(1, 15).ToList());
        foreach (var constant in Enum.GetValues<AbilityConstantType>()) ones.Add(constant, "1");
        // Normal attacks have no cooldown.
        var attack = new AbilityConfiguration(ones);
        attack.Constants.Remove(AbilityConstantType.cooldownTurns);
        attack.Constants.Remove(AbilityConstantType.initialCooldownTurns);
        foreach (var type in Enum.GetValues<ActiveAbilityType>()) _abilities.Add(type, StaticBattleRules.ActiveAbility.IsRegularAttack(type) ? attack : ones);
        foreach (var type in Enum.GetValues<UnitTrait>()) _abilities.Add(type, ones);
        foreach (var type in Enum.GetValues<TriggeredAbilityType>())
        {
            // Each type is entered both as an ability of units and as one of the environment, with
            // the same values.
            _abilities.Add(type, ones);
            _abilities.AddEnvironmentAbility(type, ones);
        }
        // The ability that places decoys gets a unit to place.
        var decoys = new AbilityConfiguration(ones);
        // Until here the constant is "1", like the others, which would name the recruit instead of
        // the decoy.
        decoys.Add(AbilityConstantType.unitId, Decoy);
        _abilities.Add(ActiveAbilityType.CultDemagogue, decoys);
        // The bombardment that ends the content's battles also ends these.
        var end = new AbilityConfiguration(ones);
        end.Add(AbilityConstantType.nrOfRounds, BattleConfigBuilder.RoundsBeforeBombardment);
        end.Add(AbilityConstantType.healthPct, 30);
        _abilities.AddEnvironmentAbility(TriggeredAbilityType.EnvEndBombardment, end);

        // Left out are abilities with which a battle might never end: a unit that always comes back, and one that the computer avoids as explosive.
        var passives = Enum.GetValues<TriggeredAbilityType>()
            .Where(type => type is not (TriggeredAbilityType.AutoRevive or TriggeredAbilityType.Explosive) && !BelongsToTiles(type) && Registrations.All.Build(type) is not null).ToList();
        // Passive abilities that belong to an active one go to the unit that has it.
        var parts = passives.FindAll(type => StaticBattleRules.TriggeredAbility.GetActiveAbilityUsedForConfig(type) != ActiveAbilityType.None);
        // Without this step a dependent passive could also be dealt out to a unit that lacks the
        // active ability it belongs to.
        passives.RemoveAll(parts.Contains);
        Add(Recruit, []);
        // Summoned units have the level of the ability that summons them.
        for (var summon = 1; summon <= 15; summon++) Add(UnitNamingConventions.GetUnitIdWithLevel(Recruit, summon), []);
        foreach (var type in Enum.GetValues<ActiveAbilityType>().Where(type => StaticBattleRules.ActiveAbility.IsActiveAbility(type) && Registrations.All.Build(type) is not null and not NoneAbility))
            Add(type.ToString(), [type]);
        Add(TestSummon, []);
        Add(Decoy, []);
        // This changes the unit added last, so it has to follow the decoy's Add directly.
        _units[^1].Traits.AddRange([UnitTrait.Decoy, UnitTrait.Steppable]);

        void Add(string id, List<ActiveAbilityType> active)
        {
            var number = _units.Count;
            // Ability levels stop at 15 because the variables above have 15 values. At level 20
            // the unit itself is level 20, but its abilities are level 15.
            var unit = new UnitConfiguration
            {
                Id = id, Health = active.Count > 0 ? 200 : 40, Armor = 5, Damage = 30, CritChance = 20, CritDamage = 10, Movement = 3, Level = level,
                Weapons = [new() { DamageProfileType = DamageProfileType.Physical, Hits = 1 }],
                ActiveAbilities = active, ActiveAbilityLevel = new(Math.Min(level, 15)), PassiveAbilityLevel = new(Math.Min(level, 15)),
            };
            // Units with an active ability alternate between one weapon and two, while those
            // without one get the second weapon regardless of their number.
            if (number % 2 == 1 || active.Count == 0) unit.Weapons.Add(new() { DamageProfileType = DamageProfileType.Physical, Hits = 2, Range = 3 });
            // Neighbouring units take neighbouring pairs and start over at the end of the list.
            // Unit number 16 takes places 32 and 33, and number 17 takes 34 and 35, each modulo
            // the list's length, which must not be zero.
            for (var i = 0; i < PassivesEach && active.Count > 0; i++) unit.PassiveAbilities.Add(passives[(number * PassivesEach + i) % passives.Count]);
            if (active.Any(type => Registrations.All.Build(type) is SkyStrikeAbility or DiveAttackAbilityBase)) unit.Traits.Add(UnitTrait.Flying);
            // These come on top of the dealt pair, so a unit can have more than PassivesEach
            // passives.
            unit.PassiveAbilities.AddRange(parts.Where(part => active.Contains(StaticBattleRules.TriggeredAbility.GetActiveAbilityUsedForConfig(part))));
            _units.Add(unit);
            if (active.Count > 0) _roster.Add(id);
        }
    }

    public BattleConfiguration Create(int seed)
    {
        // One generator serves the board first and then both line-ups, so the order of draws
        // decides what a seed yields. The board takes 72 draws: in each of 9 columns, five rows
        // draw for a hill and three for a hole.
        var random = new MersenneTwister(seed);
        var configuration = new BattleConfiguration
        {
            Id = "battle" + seed,
            Units = _units,
            Abilities = _abilities,
            DefaultActiveAbility = ActiveAbilityType.Brem_NormalAttack,
            Tiles = [new("Grass", [], WalkableType.Walkable, [])],
            Board = Board(random),
        };
        configuration.Damage.DamageSpreadPercentage = 20;
        configuration.Damage.DamageProfiles[DamageProfileType.Physical] = new(DamageProfileType.Physical, 20, null);
        configuration.Victory.VictoryConditions.Add(VictoryConditionType.KillAllEnemyUnits, 0);
        configuration.EnvironmentAbilities.EnvironmentAbilities.Add(new() { ConfigId = TriggeredAbilityType.EnvEndBombardment });
        foreach (var player in _players)
        {
            // Each place is drawn independently, so a unit can appear twice on a side or on both
            // sides.
            configuration.PredefinedUnits.Add(new() { Id = player, Units = [.. Enumerable.Range(0, Side).Select(_ => (PredefinedUnit)_roster[random.Next(_roster.Count - 1)])] });
            AddPlayer(player, "player" + ((int)player + 1), PlayerType.AI, player == _players[0] ? TeamId.Team1_Default : TeamId.Team2_DefaultEnemy);
        }
        // Added after the two players, the environment comes last in the turn order.
        AddPlayer((PlayerId)2, "environment", PlayerType.Environment, TeamId.Environment);
        return configuration;

        void AddPlayer(PlayerId id, string name, PlayerType type, TeamId team)
        {
            configuration.Player.Players.Add(id, new() { Name = name, PlayerType = type, TeamId = team });
            configuration.Player.TurnOrder.Add(id);
        }
    }

    /// <summary>Open ground with some hills and holes between the two sides.</summary>
    private static BattleConfigBoardConfiguration Board(MersenneTwister random) => new()
    {
        Id = "built-in", Width = Size, Height = Size,
        Tiles = [.. Enumerable.Range(0, Size).Select(_ => new BoardTilesConfiguration
        {
            Tile = [.. Enumerable.Range(0, Size).Select(row => new BoardTileConfiguration
            {
                TileId = "Grass",
                Elevation = row is > 1 and < Size - 2 && random.Next(5) == 0 ? 1 : 0,
                ForceUnplayable = row is > 2 and < Size - 3 && random.Next(9) == 0,
            })],
        })],
        SpawnPointSets =
        [
            new()
            {
                // The spawn points lie in columns 2 to 6 of rows 0 and 8. Hills occur only in rows
                // 2 to 6 and holes only in rows 3 to 5, so units start on flat, playable ground.
                SpawnPointGroups =
                [
                    .. _players.Select((_, i) => new SpawnPointGroupConfiguration
                    {
                        TeamWithPlayerIndex = i == 0 ? TeamWithPlayerIndex.Team1Player1 : TeamWithPlayerIndex.Team2Player1,
                        MachineOfWarPosition = i == 0 ? MachineOfWarPosition.Bottom : MachineOfWarPosition.Top,
                        SpawnPoints = [.. Enumerable.Range(2, Side).Select(column => new SpawnPointConfiguration { Column = column, Row = i == 0 ? 0 : Size - 1 })],
                    }),
                ],
            },
        ],
    };

    private static bool BelongsToTiles(TriggeredAbilityType type) =>
        StaticBattleRules.TriggeredAbility.IsEnvironmentAbility(type) || StaticBattleRules.TriggeredAbility.IsPowerUp(type) || _tileWords.Any(type.ToString().Contains);
}
