using System.Xml.Linq;

namespace KalnCore.Tests;

public class ProjectTests
{
    /// <summary>The compiler keeps projects from referencing upwards; nothing else keeps the window's library out of the rest.</summary>
    [Fact]
    public void OnlyTheDrawProjectReferencesTheWindowLibrary()
    {
        var root = AppContext.BaseDirectory;
        while (!File.Exists(Path.Combine(root, "Kaln.slnx"))) root = Path.GetDirectoryName(root)!;
        var users = Directory.GetFiles(Path.Combine(root, "src"), "*.csproj", SearchOption.AllDirectories)
            .Where(file => XDocument.Load(file).Descendants("PackageReference").Any(p => (string?)p.Attribute("Include") == "Raylib-cs"))
            .Select(file => Path.GetFileName(file));
        Assert.Equal(["Draw.csproj"], users);
    }
}
