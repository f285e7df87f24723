/*
 * Lays out a canvas with one well-placed button and several misplaced pieces, then checks that
 * ScreenFaults.Find names what is wrong with them.
 */
using Engine;
using static KalnClient.Pieces;

namespace KalnClient.Tests;

public class ScreenFaultsTests
{
    [Fact]
    public void WhatLeavesTheWindowOrLiesOnOthersIsFound()
    {
        using World world = new(new(1080, 1920));
        var canvas = Layer("Canvas");
        Button("Fine", 0);
        Button("Outside", 700);
        Button("Below", 200);
        Button("Above", 260);
        Text("Across", "body", canvas, Align.MiddleCenter, 0, 0, 300, 60, Align.MiddleCenter);
        Text("Squeezed to nothing", "body", canvas, Align.MiddleCenter, -400, -400, 20, 600).Wrap = true;
        Text("Experience", "body", canvas, Align.MiddleCenter, -400, 400, 100, 100).Wrap = true;
        Text("Costs {[AMOUNT]}", "body", canvas, Align.MiddleCenter, 0, 700, 600, 60);
        world.Step();
        var faults = ScreenFaults.Find();
        // Three texts, one button outside and two overlapping pairs make six, so a pair counts
        // once and Fine gives no fault of its own.
        Assert.Equal(6, faults.Count);
        Assert.Contains(faults, it => it.Contains("Squeezed") && it.Contains("is squeezed"));
        Assert.Contains(faults, it => it.Contains("Experience") && it.Contains("breaks a word"));
        Assert.Contains(faults, it => it.Contains("Costs {[AMOUNT]}") && it.Contains("a value is missing"));
        Assert.Contains(faults, it => it.Contains("Outside") && it.Contains("leaves the window"));
        Assert.Contains(faults, it => it.Contains("Below") && it.Contains("Above"));
        Assert.Contains(faults, it => it.Contains("Across") && it.Contains("Fine"));

        // The window reaches 540 to either side of its middle, so 700 lies outside; 200 and 260
        // are 60 apart at a width of 300 and overlap, moved by 400 away from the other buttons.
        void Button(string name, float x) => At(Shape(name), Align.MiddleCenter, x, x is 200 or 260 ? 400 : 0, 300, 100);
        Button Shape(string name) => Engine.Views.Shape.New<Button>(name, "button", canvas);
    }
}
