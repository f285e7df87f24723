using Engine;
using KalnBattle;

namespace KalnClient.Tests;

public sealed class FlyoutTests : IDisposable
{
    private readonly World _world = new(new(540, 960));
    private readonly FlyoutManager _flyouts = FlyoutManager.Create();

    public void Dispose() => _world.Dispose();

    private static string[] Shown => [.. SceneObject.FindAll<PoolableFlyout>().Where(it => it.ActiveAndEnabled).Select(it => it.Text.Term)];

    [Fact]
    public void EachControlAnswersOnceAndAtMostThreeDo()
    {
        var canvas = new SceneObject("Canvas", typeof(Canvas), typeof(Raycaster));
        var controls = Enumerable.Range(0, 4).Select(i => Pieces.At(Pieces.Act("", "button", canvas, () => { }), Align.UpperCenter, 0, -i * 260, 100, 100).SceneObject).ToArray();
        foreach (var (i, control) in controls.Index())
            for (var again = 0; again < 2; again++) _flyouts.ShowGenericMessage($"UI/Message{i}", control);
        Assert.Equal(["UI/Message0", "UI/Message1", "UI/Message2"], Shown.Order());

        // They go with the next tap, and make room.
        Devices.Simulate(new Finger(0, new(270, 5), TouchPhase.Began));
        _world.Wait(0.6f);
        Assert.Empty(Shown);
        _flyouts.ShowGenericMessage("UI/Message3", controls[3]);
        Assert.Equal(["UI/Message3"], Shown);
    }

    [Fact]
    public void PopupsCoverWhatIsSaidOfTheBoardButNotTheirOwnAnswers()
    {
        const int popups = 860;
        _flyouts.SetupBattle(new SceneObject("Camera").Add<Camera>());
        // The same flyout serves both.
        foreach (var isOfBoard in (bool[])[true, false, true])
        {
            if (isOfBoard) _flyouts.ShowEnemyTurn(default);
            else _flyouts.ShowGenericMessage("UI/Message", Vector3.Zero);
            var flyout = Assert.Single(SceneObject.FindAll<PoolableFlyout>(), it => it.ActiveAndEnabled);
            Assert.Equal(isOfBoard, flyout.GetInParents<Canvas>()!.SortingOrder < popups);
            _world.Wait(3);
        }
    }

    [Fact]
    public void WhatABattleTellsGoesWithIt()
    {
        var camera = new SceneObject("Camera").Add<Camera>();
        _flyouts.SetupBattle(camera);
        for (var level = 1; level <= 3; level++) _flyouts.ShowEffectLevelIncreased(default, EffectType.Vastreel, level);
        _world.Wait(0.1f);
        Assert.Single(Shown);
        _world.Wait(0.5f);
        Assert.Equal(2, Shown.Length);
        EngineObject.DestroyNow(camera.SceneObject);
        _world.Wait(0.1f);
        Assert.Empty(Shown);
        _world.Wait();
        Assert.Empty(Shown);
    }
}
