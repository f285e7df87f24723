using KalnBattle.AI;
using KalnCore;

namespace KalnBattle.Tests;

/// <summary>Battles that the computer plays.</summary>
public static class ComputerBattle
{
    const int MaxTurns = 60;

    /// <summary>Five against five on a board with a few hills, both sides played by the computer.</summary>
    public static Battle Create(int seed)
    {
        var battle = new Battle(new IntBasedMersenneTwister(seed));
        battle.Configuration.Victory.VictoryConditions.Add(VictoryConditionType.KillAllEnemyUnits, 0);
        battle.Configuration.Damage.DamageSpreadPercentage = 20;
        foreach (var (column, row, elevation) in new[] { (4, 4, 1), (5, 4, 2), (2, 5, 1), (7, 3, 1), (6, 6, 1) })
            battle.Configuration.Board.Tiles[row].Tile[column].Elevation = elevation;
        foreach (var player in new[] { Battle.You, Battle.Foe })
        {
            battle.LetComputerPlay(player);
            for (int i = 0; i < 5; i++)
                battle.Add(player, 2 + i, player == Battle.You ? 0 : 8, unit =>
                {
                    (unit.Health, unit.Armor, unit.Damage, unit.CritChance, unit.CritDamage) = (300, 5, 25, 20, 10);
                    if (i % 2 == 1) unit.Weapons = [new() { DamageProfileType = DamageProfileType.Physical, Hits = 2, Range = 3 }];
                });
        }
        return battle;
    }

    /// <summary>Before the battle is set up.</summary>
    public static void LetComputerPlay(this Battle battle, PlayerId player, PlayerType type = PlayerType.AI)
    {
        battle.Configuration.Player.Players[player].PlayerType = type;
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
        var listener = new Listener();
        battle.Runner.AiControl.RegisterAiInputMessageListener(listener);
        var steps = battle.Runner.AiControl.RunComputerActionsForPlayer(battle.State.GetCurrentPlayerEntityId());
        while (steps.MoveNext()) { }
        listener.IsDone = true;
        return listener.Messages;
    }

    sealed class Listener : IAiInputMessageListener
    {
        public readonly List<IInputMessage> Messages = [];
        public bool IsDone;

        public void Listen(IInputMessage message)
        {
            if (!IsDone) Messages.Add(message);
        }
    }
}
