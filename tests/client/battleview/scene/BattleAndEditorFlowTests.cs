/*
 * Presses arrow keys on a BattleAndEditorFlowController and checks which battle or board it then
 * asks for. The test class is itself the controller's IBattleAndEditorFlowActions: each action
 * writes a short line into _asked, and the tests compare these lines with the expected ones.
 * LoadBattle leads to nothing until a game mode source is set, so both tests set one before they
 * press a key.
 */
using Engine;
using Engine.Views;
using KalnBattle;
using KalnBattle.Tests;

namespace KalnClient.Tests;

public class BattleAndEditorFlowTests : IBattleAndEditorFlowActions
{
    private readonly List<string> _asked = [];

    /// <summary>Board "b" is that of the battle. The arrows are pressed one after the other; the last thing that they lead to counts.</summary>
    [Theory]
    [InlineData("", "start"), InlineData("U", "restart"), InlineData("R", "next"), InlineData("L", "next")]
    [InlineData("D", "edit b 1"), InlineData("DR", "edit c 0"), InlineData("DRR", "edit c 0"), InlineData("DL", "edit a 0"), InlineData("DD", "restart")]
    [InlineData("DU", "look at b"), InlineData("DUL", "look at a"), InlineData("DUR", "look at c"), InlineData("DUU", "edit b 0"), InlineData("DUD", "edit b 0"), InlineData("DUDD", "restart")]
    public void ArrowsLeadBetweenBattlesAndBoards(string arrows, string expected)
    {
        BattleAndEditorFlowController flow = new(this, () => [.. new[] { "a", "b", "c" }.Select(id => new BoardConfiguration { Id = id })]);
        flow.LoadBattle(isRestart: false, skipUnitDeployment: true);
        Assert.Empty(_asked); // nothing to play yet
        // The source names board b with spawn point set 1, which is why D alone expects "edit b
        // 1"; boards that further arrows open for editing come with set 0.
        flow.SetGameModeSource(Fake<IGameModeSource>.New().On("GetBoardId", _ => "b").On("GetSpawnPointSetIndex", _ => 1).Object);
        flow.LoadBattle(isRestart: false, skipUnitDeployment: true);
        foreach (var arrow in arrows)
            (arrow switch { 'U' => (Action)flow.OnArrowUpPressed, 'D' => flow.OnArrowDownPressed, 'L' => flow.OnArrowLeftPressed, _ => flow.OnArrowRightPressed })();
        Assert.Equal(expected, _asked[^1]);
    }

    [Theory]
    [InlineData(false, "next"), InlineData(true, "")]
    public void WhileATextIsWrittenTheyOnlyMoveInIt(bool isTyping, string expected)
    {
        using World world = new(new(540, 960));
        BattleAndEditorFlowController flow = new(this, () => []);
        flow.SetGameModeSource(Fake<IGameModeSource>.New().Object);
        flow.LoadBattle(isRestart: false, skipUnitDeployment: true);
        // Drops the "start" that LoadBattle has led to, so that whatever is left comes from the
        // keys.
        _asked.Clear();
        if (isTyping) Shape.New<InputField>("Search", "input", Pieces.Layer("Page")).Activate();
        // Both keys go down before the frame, and Listen looks at them after it. While the text
        // field is active nothing is asked, and joining the empty list gives the empty text that
        // is expected.
        foreach (var key in (Key[])[Key.LeftControl, Key.Right]) Devices.Simulate(key, true);
        world.Step();
        KalnMainView.Listen(flow);
        Assert.Equal(expected, string.Join(' ', _asked));
    }

    void IBattleAndEditorFlowActions.EditBoard(BoardConfiguration board, int spawnPointSet) => _asked.Add($"edit {board.Id} {spawnPointSet}");
    void IBattleAndEditorFlowActions.PreviewBoard(BoardConfiguration board) => _asked.Add($"look at {board.Id}");
    void IBattleAndEditorFlowActions.StartBattleOfActiveGameSource(bool skipUnitDeployment) => _asked.Add("start");
    void IBattleAndEditorFlowActions.StartNextBattle() => _asked.Add("next");
    void IBattleAndEditorFlowActions.RestartLastBattle() => _asked.Add("restart");
}
