using System.Xml.Linq;

namespace KalnCore.Tests;

public class ProjectTests
{
    private static readonly string _root = FindRoot();

    /// <summary>The compiler keeps projects from referencing upwards; nothing else keeps the window's library out of the rest.</summary>
    [Fact]
    public void OnlyTheDrawProjectReferencesTheWindowLibrary()
    {
        var users = Directory.GetFiles(Path.Combine(_root, "src"), "*.csproj", SearchOption.AllDirectories)
            .Where(file => XDocument.Load(file).Descendants("PackageReference").Any(p => (string?)p.Attribute("Include") == "Raylib-cs"))
            .Select(file => Path.GetFileName(file));
        Assert.Equal(["Draw.csproj"], users);
    }

    private static string FindRoot()
    {
        var root = AppContext.BaseDirectory;
        while (!File.Exists(Path.Combine(root, "Kaln.slnx"))) root = Path.GetDirectoryName(root)!;
        return root;
    }
}
