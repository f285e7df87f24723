/*
 * Checks that cancelled callbacks stay silent, with World only serving the layout test, in which a
 * TemplateOffsetContainer places its children by their rank among the active ones.
 */
using System.Numerics;
using Engine;

namespace KalnClient.Tests;

public sealed class CallbackTests : IDisposable
{
    private readonly World _world = new(new(540, 960));

    public void Dispose() => _world.Dispose();

    [Fact]
    public void WhatWasCancelledIsNotCalledBack()
    {
        List<int> told = [];
        CancelableCallback<int> each = new(told.Add);
        CancelableOneShotCallback once = new(() => told.Add(10)), never = new(() => told.Add(20));
        each.Invoke(1);
        each.Invoke(2);
        each.Cancel();
        each.Invoke(3);
        // The one-shot callback adds 10 on its first call and nothing on its second.
        once.Invoke();
        once.Invoke();
        never.Cancel();
        never.Invoke();
        Assert.Equal([1, 2, 10], told);
    }

    [Fact]
    public void WhoeverIsSwitchedOffLeavesNoGap()
    {
        var row = new SceneObject("Row").Add<TemplateOffsetContainer>();
        row.Offset = new(2, 0, 1);
        SceneObject[] children = [new("A"), new("B"), new("C")];
        foreach (var child in children) child.Transform.SetParent(row.Transform, false);
        children[1].SetActive(false);
        row.Apply();
        // B is inactive and stays at zero. C therefore counts as the second child and gets one
        // offset, (2, 0, 1), instead of two.
        Assert.Equal([Vector3.Zero, Vector3.Zero, new(2, 0, 1)], children.Select(it => it.Transform.LocalPosition));
    }
}
