using KalnBattle.AI;
using KalnCore;

namespace KalnBattle.Tests;

/// <summary>Battles that the computer plays.</summary>
public static class ComputerBattle
{
    private const int MaxTurns = 60;

    private static readonly string[] _tileWords = ["Trench", "Cover", "Bush", "Shrub", "Tile", "PowerUp", "Vines", "Ice", "Swamp", "FirstAid", "Battlefield"];
    private static readonly AbilityConfiguration _ones = Ones(range: 1);

    /// <summary>All that units can have.</summary>
    public static readonly ActiveAbilityType[] Active =
        [.. Enum.GetValues<ActiveAbilityType>().Where(type => StaticBattleRules.ActiveAbility.IsActiveAbility(type) && Registrations.All.Build(type) != null)];

    /// <inheritdoc cref="Active"/>
    public static readonly TriggeredAbilityType[] Passive =
        [.. Enum.GetValues<TriggeredAbilityType>().Where(type => !BelongsToTiles(type) && Registrations.All.Build(type) != null)];

    /// <summary>Five against five on a board with a few hills, both sides played by the computer.</summary>
    /// <param name="configure">Changes the units, by their number from 0 to 9.</param>
    public static Battle Create(int seed, Action<UnitConfiguration, int>? configure = null)
    {
        var battle = new Battle(new IntBasedMersenneTwister(seed, recordStacktrace: false));
        battle.Configuration.Victory.VictoryConditions.Add(VictoryConditionType.KillAllEnemyUnits, 0);
        battle.Configuration.Damage.DamageSpreadPercentage = 20;
        foreach (var (column, row, elevation) in new[] { (4, 4, 1), (5, 4, 2), (2, 5, 1), (7, 3, 1), (6, 6, 1) })
            battle.Configuration.Board.Tiles[row].Tile[column].Elevation = elevation;
        foreach (var player in new[] { Battle.You, Battle.Foe })
        {
            battle.LetComputerPlay(player);
            for (int i = 0; i < 5; i++)
            {
                int number = player == Battle.You ? i : 5 + i;
                battle.Add(player, 2 + i, player == Battle.You ? 0 : 8, unit =>
                {
                    (unit.Health, unit.Armor, unit.Damage, unit.CritChance, unit.CritDamage) = (300, 5, 25, 20, 10);
                    if (i % 2 == 1) unit.Weapons = [new() { DamageProfileType = DamageProfileType.Physical, Hits = 2, Range = 3 }];
                    configure?.Invoke(unit, number);
                });
            }
        }
        return battle;
    }

    /// <summary>The same with a special and three passive abilities for each unit, any that there are, with 1 wherever a number is configured.</summary>
    /// <param name="beforeSetUp">As <see cref="Battle.BeforeSetUp"/>, which comes too late afterwards.</param>
    public static Battle CreateWithAbilities(int seed, Action<KalnRunner>? beforeSetUp = null)
    {
        var random = new Random(seed);
        var battle = Create(seed, (unit, _) =>
        {
            unit.ActiveAbilities = [Active[random.Next(Active.Length)]];
            unit.PassiveAbilities = [.. Enumerable.Range(0, 3).Select(_ => Passive[random.Next(Passive.Length)]).Distinct()];
        });
        battle.BeforeSetUp = beforeSetUp;
        battle.ConfigureAbilities();
        return battle;
    }

    /// <summary>Sets the battle up with 1 for every number of every ability. Units that abilities bring are called "1", as all texts are.</summary>
    public static void ConfigureAbilities(this Battle battle, int range = 1)
    {
        var ones = range == 1 ? _ones : Ones(range);
        battle.ExpectErrors = true;
        foreach (var type in Enum.GetValues<ActiveAbilityType>()) battle.Configuration.Abilities.Add(type, ones);
        foreach (var type in Enum.GetValues<UnitTrait>()) battle.Configuration.Abilities.Add(type, ones);
        foreach (var type in Enum.GetValues<TriggeredAbilityType>()) battle.Configuration.Abilities.Add(type, ones);
        battle.Configuration.Abilities.AddEnvironmentAbility(TriggeredAbilityType.EnvFireTileDamage, ones); // for abilities that start fires
        battle.Define("1", unit => unit.Weapons.Add(new() { DamageProfileType = DamageProfileType.Physical, Hits = 1, Range = 3 }));
        foreach (var type in Enum.GetValues<EffectConfigType>()) battle.Runner.InternalBattleQuery.AddOrSetEffectConfig(type, 1);
    }

    /// <summary>Before the battle is set up.</summary>
    public static void LetComputerPlay(this Battle battle, PlayerId player, PlayerType type = PlayerType.AI)
    {
        battle.Configuration.Player.Players[player].PlayerType = type;
        battle.Configuration.Utilities = UsualWeights.Create();
        // Attacks of an unknown kind are expected to do nothing.
        battle.Configuration.Damage.DamageProfiles[DamageProfileType.Physical] = new(DamageProfileType.Physical, 20, null);
    }

    /// <summary>Until the battle is over, or lasts too long.</summary>
    /// <returns>The messages that the computer sent.</returns>
    public static List<IInputMessage> Play(this Battle battle)
    {
        List<IInputMessage> messages = [];
        for (int turn = 0; turn < MaxTurns && !battle.State.IsMatchFinished(); turn++) messages.AddRange(battle.PlayTurn());
        return messages;
    }

    /// <summary>Lets the computer play the turn of whoever has it.</summary>
    /// <inheritdoc cref="Play"/>
    public static List<IInputMessage> PlayTurn(this Battle battle)
    {
        if (battle.State.IsNotStarted()) battle.Start();
        return battle.HearWhile(() =>
        {
            var steps = battle.Runner.AiControl.RunComputerActionsForPlayer(battle.State.GetCurrentPlayerEntityId());
            while (steps.MoveNext()) { }
        });
    }

    /// <summary>What the computer's listeners are told meanwhile.</summary>
    public static List<IInputMessage> HearWhile(this Battle battle, Action action)
    {
        var listener = new Listener();
        battle.Runner.AiControl.RegisterAiInputMessageListener(listener);
        action();
        listener.IsDone = true;
        return listener.Messages;
    }

    internal static bool BelongsToTiles(TriggeredAbilityType type) =>
        StaticBattleRules.TriggeredAbility.IsEnvironmentAbility(type) || StaticBattleRules.TriggeredAbility.IsPowerUp(type)
        || _tileWords.Any(type.ToString().Contains);

    private static AbilityConfiguration Ones(int range)
    {
        var config = new AbilityConfiguration();
        foreach (var variable in Enum.GetValues<AbilityVariableType>()) config.Add(variable, new List<int> { variable == AbilityVariableType.range ? range : 1 });
        foreach (var constant in Enum.GetValues<AbilityConstantType>()) config.Add(constant, constant == AbilityConstantType.range ? $"{range}" : "1");
        return config;
    }

    private sealed class Listener : IAiInputMessageListener
    {
        public readonly List<IInputMessage> Messages = [];
        public bool IsDone;

        public void Listen(IInputMessage message)
        {
            if (!IsDone) Messages.Add(message);
        }
    }
}

/// <summary>What the computer goes by.</summary>
public static class UsualWeights
{
    private static readonly string _json = File.ReadAllText(Find(AppContext.BaseDirectory));

    /// <summary>A new table, as it is in the tests' world.</summary>
    public static UtilitiesConfiguration Create() => Read(_json);

    /// <summary>That of the game's own content, which lies further up.</summary>
    public static UtilitiesConfiguration CreateShipped() => Read(File.ReadAllText(Find(Path.GetFullPath("..", AppContext.BaseDirectory))));

    private static UtilitiesConfiguration Read(string json) => UtilitiesConfigurationParser.ParseAIUtilitiesConfiguration(
        Json.DeserializeObject<Content>(json, "the computer's weights")!.aiUtilities, new NullLogger());

    private static string Find(string folder)
    {
        var file = Path.Combine(folder, "content", "game", "ai.json");
        return File.Exists(file) ? file : Find(Path.GetDirectoryName(folder) ?? throw new FileNotFoundException("There is no content above the tests"));
    }

    private sealed class Content
    {
        public Dictionary<string, Dictionary<string, Dictionary<string, int>>> aiUtilities = [];
    }
}
