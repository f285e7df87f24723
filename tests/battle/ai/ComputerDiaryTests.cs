using KalnBattle.AI;
using KalnCore;

namespace KalnBattle.Tests;

/// <summary>
/// What the computer does in small situations, and what it fears. Each line of ComputerDiary.txt begins with one, as <see cref="Scene"/> reads it; "u" and all others with small
/// letters are the computer's own ("computer", "boss" where "u" is one), or a person's whom it leads ("led"). "danger" tells what "u" would have to fear on each tile.
/// </summary>
/// <remarks>A line that no longer holds is named with what stands there now. If that was meant, KALN_ANEW=1 ./check test Diary writes all anew; a new situation is written in the same way.</remarks>
public class ComputerDiaryTests
{
    private static readonly LineDiary _diary = new("ai", "ComputerDiary.txt");

    [Fact]
    public void TheComputerDoesWhatEachLineSays() => _diary.Check(Tell);

    private static string Tell(string situation)
    {
        var (kind, board) = situation.Split(": ") is [var first, var second] ? (first, second) : throw new FormatException(situation);
        Scene scene = new(board, _ => { });
        var battle = scene.Battle;
        battle.LetComputerPlay(Battle.You, kind is "computer" or "boss" ? PlayerType.AI : PlayerType.HumanAI);
        battle.LetComputerPlay(Battle.Foe);
        battle.Configuration.Victory.VictoryConditions.Add(VictoryConditionType.KillAllEnemyUnits, 0);
        battle.Configuration.EnableKalnAbilities = true;
        AbilityDiaryTests.Configure(battle);
        scene.Start();
        if (kind == "boss") scene["u"].Entity.GetComponent<UnitComponent>().IsBoss = true;
        var (state, names) = (battle.State, board.Split(", ").Select(entry => entry.Split(' ')).Where(words => words[0].Length == 1 && words[1] != "machine").Select(words => words[0]).ToList());
        if (kind == "danger") return TellDanger(scene);
        // Somebody in the corner is there only so that the turn goes on.
        foreach (var unit in battle.Runner.InternalBattleQuery.GetAllAliveUnits(battle.Player(Battle.You).Id).Where(unit => Name(unit.Id) == "").ToList()) battle.Apply(new FinishUnitTurnMessage(unit.Id));
        return string.Join(", ", battle.PlayTurn().Select(message => message switch
        {
            MoveUnitMessage move => $"{Name(move.UnitId)} to {move.To}",
            ActiveAbilityMessage use => $"{Name(use.CasterId)} {(StaticBattleRules.ActiveAbility.IsRegularAttack(use.ActiveAbilityType) ? "strikes" : use.ActiveAbilityType)} {Name(use.TargetId)}".TrimEnd(),
            FinishUnitTurnMessage end => $"{Name(end.UnitId)} ends",
            _ => null,
        }).OfType<string>());

        string Name(EntityId id) => names.Find(name => scene.At(name).Id == id) ?? (scene.Caster.Id == id ? "u" : state.Get(id) is { } tile && tile.IsTile() ? $"{tile.TileToPosition()}" : "");
    }

    private static string TellDanger(Scene scene)
    {
        var (state, query, unit) = (scene.Battle.State, scene.Battle.Runner.BattleQuery, scene["u"].Entity);
        Threats threats = new(state, query);
        return string.Join(", ", query.GetCurrentAndMovablePositionsFor(unit).GroupBy(place => Tell(place, place.MainTile!)).OrderBy(group => group.Key, StringComparer.Ordinal)
            .Select(group => $"{string.Join(' ', group.Select(place => place.MainTile!.TileToPosition()))}: {group.Key}"));

        string Tell(UnitPosition place, IEntity tile) => string.Join(' ', new[]
        {
            $"{Math.Round((double)threats.GetExpectedLoss(unit, place) * 100)}% by {threats.CountStrikers(unit, tile)}",
            Threats.FindHarmful(state, query, tile, unit)?.ToString(), Threats.FindWeakening(state, query, tile, unit)?.ToString(),
            Threats.IsAnnounced(state, tile, unit) ? "announced" : null, Threats.IsWarnedOf(state, query, tile, unit) ? "warned" : null,
            Threats.GetLossByAim(state, query, tile, unit) is var aim && aim > 0 ? $"aimed {Math.Round((double)aim * 100)}%" : null,
        }.OfType<string>());
    }
}
