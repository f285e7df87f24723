/*
 * Checks which kinds of row DynamicTooltipParser makes of tooltip mark-up, and which input ends in
 * an XmlException instead.
 */
using System.Xml;

namespace KalnClient.Tests;

public class DynamicTooltipParserTests
{
    /// <summary>
    /// A bare ampersand is accepted, while capitalised, nested and loose text adds no row.
    /// </summary>
    [Theory]
    [InlineData("<a><title>Hi</title><separator/><text>Deals <b>5</b> & more</text><spacer></spacer></a>", "DynamicTooltipTitle DynamicTooltipSeparator DynamicTooltipDescription DynamicTooltipSeparator")]
    [InlineData("<a><text/><Text>no</Text><b><text>deeper</text></b> words <!-- none --></a>", "DynamicTooltipDescription")]
    [InlineData("<a/>", "")]
    public void EachElementIsARow(string xml, string rows) => Assert.Equal(rows, string.Join(' ', DynamicTooltipParser.Parse(xml).Select(row => row.GetType().Name)));

    /// <summary>
    /// Parse itself has to throw, because nothing here enumerates its result.
    /// </summary>
    [Theory]
    [InlineData("<a><text>open</a>")]
    [InlineData("<!DOCTYPE a [<!ENTITY e SYSTEM \"file:///etc/passwd\">]><a><text x=\"1\">&e;</text></a>")]
    public void BrokenMarkUpGivesNoRows(string xml) => Assert.Throws<XmlException>(() => DynamicTooltipParser.Parse(xml));
}
