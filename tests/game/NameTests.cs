/*
 * Checks that two fonts can draw the characters allowed in player and guild names.
 */
using System.Globalization;
using Engine;
using KalnClient;

namespace Kaln.Tests;

public class NameTests
{
    [Fact]
    public void WhateverANameMayHoldIsShown()
    {
        using World world = GameWorld.Open();
        UnicodeRangeSelection names = KalnLocalization.Validation.AllowedPlayerAndGuildNamesUnicodeRangeSelection;
        Font[] fonts = [Font.Default, Font.Load("BebasNeue-Bold.otf")];
        // Goes through all 16-bit values, leaving out unassigned ones. Glyph 0 means missing, and
        // a gap in either font is enough to fail.
        Assert.Empty(Enumerable.Range(0, 0x10000)
            .Where(c => names.CharIsInValidRange((char)c) && char.GetUnicodeCategory((char)c) != UnicodeCategory.OtherNotAssigned && Array.Exists(fonts, font => font.Find(c).Glyph == 0)).Select(c => $"{c:X}"));
        // Signs of the interface stay what they are.
        Assert.Equal(0, Font.Default.Find(0xF493).Glyph);
    }
}
