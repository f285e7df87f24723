using System.Security.Cryptography;
using System.Text;
using KalnCore;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace KalnMeta;

/// <summary>Writes the content as a server sends it: whole documents, whose version is the MD5 of their text.</summary>
public static class ContentBuild
{
    /// <returns>The version of the game configuration.</returns>
    public static string Write(ContentFiles files, string folder)
    {
        var game = Write("Configs/GameConfig.json", new JObject { ["clientGameConfig"] = files.Game });
        Write("Configs/GlobalConfig.json", files.Global);
        var version = new JObject { ["gameConfigVersion"] = game, ["variations"] = new JArray(), ["fileName"] = "GameConfig.json" };
        Write("Configs/MultiConfig.json", new JObject { ["multiConfigHash"] = Hash(game), ["gameConfigs"] = new JArray(version) });
        Write("Boards.json", files.Boards);
        Write("Tiles.json", files.Tiles);
        Write("Texts/en.json", files.Texts);
        return game;

        string Write(string name, JToken document)
        {
            var text = document.ToString(Formatting.None);
            var path = Path.Combine(folder, name);
            Directory.CreateDirectory(Path.GetDirectoryName(path)!);
            File.WriteAllText(path, text);
            return Hash(text);
        }
    }

    static string Hash(string text) => Convert.ToHexStringLower(MD5.HashData(Encoding.UTF8.GetBytes(text)));
}
