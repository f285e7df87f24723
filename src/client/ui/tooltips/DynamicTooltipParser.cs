using System.Xml;
using System.Xml.Linq;

namespace KalnClient;

/// <summary>Reads the rows of a tooltip from the XML of an offer: titles, texts, separators and spacers. Texts can contain tags of their own.</summary>
public static class DynamicTooltipParser
{
    /// <exception cref="XmlException">The mark-up is not well-formed.</exception>
    public static List<IDynamicTooltipComponent> Parse(string xml)
    {
        foreach (var name in (string[])["text", "title"]) xml = xml.Replace($"<{name}>", $"<{name}><![CDATA[").Replace($"</{name}>", $"]]></{name}>");
        // The XML comes from a server, so that it must not load any other file.
        using var reader = XmlReader.Create(new StringReader(xml), new() { DtdProcessing = DtdProcessing.Prohibit, XmlResolver = null });
        List<IDynamicTooltipComponent> rows = [];
        foreach (var row in XDocument.Load(reader).Root!.Elements())
        {
            var words = row.Value;
            switch (row.Name.ToString())
            {
                case "text": rows.Add(new DynamicTooltipDescription(label => label.SetRawText(words))); break;
                case "title": rows.Add(new DynamicTooltipTitle(label => label.SetRawText(words))); break;
                case "separator": rows.Add(new DynamicTooltipSeparator(DynamicTooltipSeparator.Style.Classic)); break;
                case "spacer": rows.Add(new DynamicTooltipSeparator(DynamicTooltipSeparator.Style.Invisible)); break;
            }
        }
        return rows;
    }
}
