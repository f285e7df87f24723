/*
 * Checks how files are saved, loaded and repaired, mostly by producing the state that a crash, a
 * full disk or an obstacle would leave and then reading through the normal calls. AtomicFile is
 * tested for single writes and for groups written together, with its static hook Changing used to
 * refuse or observe changes on the disk. SaveLoad, HashedFileSaveLoad, SaveFileUtil, ZipUtil and
 * Md5 are tested for their results on good, damaged and missing input. The tests work in a
 * temporary folder that is deleted afterwards.
 */
using System.Text;

namespace KalnCore.Tests;

public class FilesTests : IDisposable
{
    /// <summary>
    /// xUnit creates a new instance for each test case, so a case starts with an empty folder and
    /// may count the files in it.
    /// </summary>
    private readonly string _folder = Directory.CreateTempSubdirectory("kaln-files").FullName;

    public void Dispose() => Directory.Delete(_folder, true);

    private string Name(string file) => Path.Combine(_folder, file);

    private sealed class Save
    {
        public int Level { get; set; }
    }

    /// <summary>What a process that is killed at each point of a save leaves behind.</summary>
    [Fact]
    public void AWriteCutOffAtAnyMomentLeavesTheFormerFile()
    {
        var file = Name("save.json");
        SaveLoad.SaveJson(file, new Save { Level = 3 });
        var seen = new List<int>();
        AtomicFile.Write(file, stream =>
        {
            // The pieces join to {"Level":4}. A load before each piece and one after the last give
            // four readings, and they must show the former level 3, because the file is replaced
            // only when the callback has returned.
            foreach (var piece in new[] { "{\"Le", "vel\":", "4}" })
            {
                seen.Add(SaveLoad.LoadJson<Save>(file)!.Level);
                stream.Write(Encoding.UTF8.GetBytes(piece));
                // Without the flush the piece could still sit in a buffer, and the copy would miss
                // it.
                stream.Flush();
                File.Copy(file + AtomicFile.TemporaryEnding, Name("left behind"), overwrite: true);
            }
            seen.Add(SaveLoad.LoadJson<Save>(file)!.Level);
        });
        Assert.Equal([3, 3, 3, 3], seen);
        Assert.Equal(4, SaveLoad.LoadJson<Save>(file)!.Level);

        // Puts the unfinished write back under its temporary name, as after a crash. The listing
        // must leave it out, and the next save must get past it and leave a single file.
        File.Move(Name("left behind"), file + AtomicFile.TemporaryEnding);
        Assert.Equal([file], SaveLoad.List(_folder));
        SaveLoad.SaveJson(file, new Save { Level = 5 });
        Assert.Equal(5, SaveLoad.LoadJson<Save>(file)!.Level);
        Assert.Single(Directory.GetFiles(_folder));
    }

    [Fact]
    public void AFileThatIsKeptElsewhereStaysThere()
    {
        // Creating symbolic links on Windows usually needs extra rights, and the link target
        // compared below uses a forward slash.
        if (OperatingSystem.IsWindows()) return;
        var (elsewhere, link) = (Path.Combine(_folder, "disk", "state.json"), Path.Combine(_folder, "state.json"));
        Directory.CreateDirectory(Path.Combine(_folder, "disk"));
        File.WriteAllText(elsewhere, "old");
        File.CreateSymbolicLink(link, Path.Combine("disk", "state.json"));
        // Replacing the link itself by a new file would leave "old" on the other disk, so the
        // write has to follow the link and keep it.
        AtomicFile.Write(link, stream => stream.Write("new"u8));
        Assert.Equal(("new", "disk/state.json"), (File.ReadAllText(elsewhere), new FileInfo(link).LinkTarget));
    }

    [Theory, InlineData(false), InlineData(true)]
    public void AFailedWriteReachesTheCallerAndLeavesTheFormerFile(bool isTooLarge)
    {
        var file = Name("lines.txt");
        SaveLoad.WriteAllLines(file, ["old"]);
        Assert.Throws<IOException>(() => AtomicFile.Write(file, stream =>
        {
            stream.Write("ne"u8);
            // Here the refusal is meant to come from the file system. If the length were accepted,
            // the throw below would still make the write fail.
            if (isTooLarge) stream.SetLength(long.MaxValue);
            throw new IOException("disk full");
        }));
        Assert.Equal(["old"], SaveLoad.ReadAllLines(file));
        // One file means that the temporary one is gone as well.
        Assert.Single(Directory.GetFiles(_folder));
    }

    /// <summary>The disk refuses everything from one of all these moments on, and whoever writes doesn't pass that on.</summary>
    [Fact]
    public void FilesThatAreWrittenTogetherAreReadTogether()
    {
        var files = new[] { "a", "b", "c" }.Select(Name).ToList();
        // The moment is the number of changes that get through before the disk refuses. It grows
        // until a whole run passes without a refusal, so the loop finds by itself how many moments
        // there are.
        for (var (moment, isRefused) = (0, true); isRefused; moment++)
        {
            var left = moment;
            isRefused = false;
            AtomicFile.Changing = () =>
            {
                // The comparison comes before the decrement. With moment 2, left is 2 and then 1
                // for the changes that pass, and from the third on it is 0 or less, so the refusal
                // lasts.
                if (isRefused = left-- <= 0) throw new IOException("The disk is read-only.");
            };
            // HashedFileSaveLoad.Save logs a failure instead of throwing it, so WriteTogether
            // can't learn of it from the callback. An exception that does come out is accepted
            // only if the hook refused something.
            try { AtomicFile.WriteTogether(_folder, () => files.ForEach(file => HashedFileSaveLoad.Save(file, $"{moment}"))); }
            catch (IOException) { Assert.True(isRefused); }
            finally { AtomicFile.Changing = null; }
            // Whatever happens to the list of the files, it was whole. Earlier versions wrote it in another way.
            var list = Name("unfinished.txt");
            // The remainder chooses what the next reader meets: an empty list, a line that names
            // no usable file, lines with a digest of the path before the name, or the list as it
            // was left.
            if (File.Exists(list)) File.WriteAllText(list, (moment % 4) switch { 0 => "", 1 => "\0/../a", 2 => string.Concat(files.Select(file => $"{Md5.CreateMd5(file)} {Path.GetFileName(file)}\n")), _ => File.ReadAllText(list) });
            // What another write has left there is not complete.
            if (moment % 4 >= 2) File.WriteAllText(Name("other.TEMP"), "hal");
            // The three files must agree on one content, be it the former or the new one; at
            // moment 0 that is null for all three. They are read before FinishTogether, so loading
            // alone has to give a consistent view.
            var found = Assert.Single(files.Select(file => HashedFileSaveLoad.LoadAndValidateFile(file, out _)).Distinct());
            if (!isRefused) Assert.Equal($"{moment}", found);
            AtomicFile.FinishTogether(_folder);
            // Finishing must not turn a stray temporary file into a real one, since its text may
            // be cut off.
            Assert.False(File.Exists(Name("other")));
            File.Delete(Name("other.TEMP"));
        }
    }

    [Fact]
    public void ACopyNeedsNoList()
    {
        // The hook looks for the list at each change. One durable file and a copy with isDurable
        // set to false must get by without it.
        AtomicFile.Changing = () => Assert.False(File.Exists(Name("unfinished.txt")));
        AtomicFile.WriteTogether(_folder, () =>
        {
            SaveLoad.SaveString(Name("a"), "new");
            AtomicFile.Write(Name("a.copy"), stream => stream.Write("new"u8), isDurable: false);
        });
        AtomicFile.Changing = null;
        Assert.All(["a", "a.copy"], file => Assert.Equal("new", SaveLoad.Load(Name(file))));
    }

    [Theory, InlineData("folder"), InlineData("link to a folder"), InlineData("link to nowhere"), InlineData("link to itself")]
    public void WhateverStandsInTheWayOfAFileCostsOnlyItsName(string obstacle)
    {
        if (OperatingSystem.IsWindows() && obstacle != "folder") return;
        Directory.CreateDirectory(Name("theirs"));
        // That happens more than once.
        for (var i = 0; i < 3; i++)
        {
            foreach (var name in new[] { "a", "a.TEMP", "b", "unfinished.txt", "unfinished.txt.TEMP", "alone" }.Select(Name))
            {
                // Links are put only in the way of the final names; folders also block the
                // temporary ones.
                if (obstacle != "folder" && name.EndsWith(AtomicFile.TemporaryEnding, StringComparison.Ordinal)) continue;
                // Clears the file or link of the round before. File.Delete accepts a missing file
                // but fails on a folder, so the earlier round must have moved its obstacles away.
                File.Delete(name);
                if (obstacle == "folder") File.WriteAllText(Path.Combine(Directory.CreateDirectory(name).FullName, "theirs"), "");
                else File.CreateSymbolicLink(name, obstacle == "link to a folder" ? Name("theirs") : obstacle == "link to itself" ? name : Name("nowhere/file"));
            }
            AtomicFile.WriteTogether(_folder, () =>
            {
                foreach (var file in new[] { "a", "b" }) SaveLoad.SaveString(Name(file), $"{i}");
            });
            SaveLoad.SaveString(Name("alone"), $"{i}");
            Assert.All(["a", "b", "alone"], file => Assert.Equal($"{i}", SaveLoad.Load(Name(file))));
        }
        Assert.True(Directory.Exists(Name("theirs")));
        // Six names times three rounds make 18 folders with one file each, and those files must
        // still exist somewhere. The links add no file of that name.
        Assert.Equal(obstacle == "folder" ? 18 : 0, Directory.GetFiles(_folder, "theirs", SearchOption.AllDirectories).Length);
    }

    [Fact]
    public void ADamagedFileIsReportedAndKeptAside()
    {
        using var log = new RecordedLog();
        var (good, bad) = (Name("good.json"), Name("bad.json"));
        SaveLoad.SaveJson(good, new Save { Level = 3 });
        // The text breaks off after the comma, so it can't be parsed, and it holds a value that
        // must not reach the log.
        SaveLoad.SaveString(bad, "{\"token\":\"secret\",");

        Assert.Equal(0, SaveLoad.LoadOrCreateJson<Save>(bad, out var created).Level);
        Assert.True(created);
        // Saving over the damaged file must not destroy the only copy of its text, which is
        // expected under DamagedEnding.
        SaveLoad.SaveJson(bad, new Save { Level = 1 });
        Assert.Equal("{\"token\":\"secret\",", File.ReadAllText(bad + SaveLoad.DamagedEnding));
        Assert.Equal(3, SaveLoad.LoadOrCreateJson<Save>(good, out created).Level);
        Assert.False(created);

        Assert.Contains(log.Lines, line => line.StartsWith("Error Exception: ", StringComparison.Ordinal) && line.Contains(bad));
        Assert.DoesNotContain(log.Lines, line => line.Contains("secret"));
    }

    [Fact]
    public void AnAppendThatWasCutOffCostsItsOwnLineOnly()
    {
        var file = Name("queue");
        SaveLoad.AppendLine(file, "one");
        // Leaves a line without its end, as a cut-off append does. The next append has to start a
        // new line, or the two would merge into "twthree".
        File.AppendAllText(file, "tw");
        SaveLoad.AppendLine(file, "three");
        Assert.Equal(["one", "tw", "three"], SaveLoad.ReadAllLines(file));
    }

    [Fact]
    public void HashedFilesTellWhetherTheyWereChanged()
    {
        var file = Name("hashed");
        HashedFileSaveLoadError Read(out string? content)
        {
            content = HashedFileSaveLoad.LoadAndValidateFile(file, out var error);
            return error;
        }

        // A missing file counts as invalid and gives null, unlike a file that is too short, whose
        // text is still returned.
        Assert.Equal(HashedFileSaveLoadError.InvalidFile, Read(out var text));
        Assert.Null(text);

        HashedFileSaveLoad.Save(file, null);
        // Null is stored like an empty text: 32 hexadecimal digits of the digest and nothing after
        // them, not even a byte order mark.
        Assert.Equal(32, new FileInfo(file).Length);
        // Tuple parts are evaluated from left to right, so Read has set text before the second
        // part is taken.
        Assert.Equal((HashedFileSaveLoadError.None, ""), (Read(out text), text));

        HashedFileSaveLoad.Save(file, "{\"é\":1}");
        Assert.Equal((HashedFileSaveLoadError.None, "{\"é\":1}"), (Read(out text), text));

        // The format of stored files: this text was written by an earlier build.
        SaveLoad.SaveString(file, "32F817F60E1FB6D4535AF374C750B297{\"a\":1}");
        Assert.Equal((HashedFileSaveLoadError.None, "{\"a\":1}"), (Read(out text), text));
        // Only the content differs from the text above, so the digest no longer fits. The content
        // is handed out all the same, and the caller has to look at the error.
        SaveLoad.SaveString(file, "32F817F60E1FB6D4535AF374C750B297{\"a\":2}");
        Assert.Equal((HashedFileSaveLoadError.InvalidHash, "{\"a\":2}"), (Read(out text), text));
        // One character less than a digest needs.
        SaveLoad.SaveString(file, new string('A', 31));
        Assert.Equal((HashedFileSaveLoadError.InvalidFile, new string('A', 31)), (Read(out text), text));
    }

    [Fact]
    public void AHashedSaveThatFailsIsLoggedOnly()
    {
        using var log = new RecordedLog();
        File.WriteAllText(Name("file"), "");
        // A regular file stands where the folder would have to be, so neither save can succeed.
        // Both must return normally and leave one warning each.
        HashedFileSaveLoad.Save(Name("file/inside"), "x");
        SaveFileUtil.SaveFile(Name("file/inside"), [1]);
        Assert.Equal(2, log.Lines.Count(line => line.StartsWith("Warning Error saving file ", StringComparison.Ordinal)));
    }

    [Fact]
    public void MissingFilesAreNoErrors()
    {
        using var log = new RecordedLog();
        Assert.Null(SaveLoad.Load(Name("none")));
        Assert.Equal("x", SaveLoad.LoadOrGetDefaultString(Name("none"), "x"));
        Assert.False(SaveLoad.Delete(Name("none")));
        Assert.Empty(SaveLoad.ReadAllLines(Name("none")));
        Assert.Empty(SaveLoad.List(Name("none")));
        // File.GetCreationTime would give a date in 1601 for a missing file, so the default has to
        // be returned on purpose.
        Assert.Equal(default, SaveLoad.GetFileCreationTime(Name("none")));
        Assert.All(log.Lines, line => Assert.Equal("Log File not found: " + Name("none"), line));
        // Six calls are made, but only three of them log the missing file.
        Assert.Equal(3, log.Lines.Count);
    }

    [Fact]
    public void FoldersAreListedByEnding()
    {
        // The folder doesn't exist yet and has to be created; null content still makes a file that
        // is listed.
        SaveFileUtil.SaveFile(Name("replays/a.json"), null);
        SaveLoad.SaveString(Name("replays/b.txt"), "");
        Assert.Equal([Name("replays") + Path.DirectorySeparatorChar + "a.json"], SaveLoad.List(Name("replays"), ".json"));
    }

    [Theory]
    [InlineData("")]
    [InlineData("text 🐉 é")]
    public void GzipGivesTheTextBack(string text)
    {
        var bytes = ZipUtil.GzipCompress(text);
        Assert.True(ZipUtil.SeemsToBeGzipContent(bytes));
        Assert.Equal(text, ZipUtil.GzipDecompress(bytes));
        // The target folder is missing as well, so decompressing has to create it.
        ZipUtil.GzipDecompressToFile(Name("new/file"), bytes);
        Assert.Equal(text, File.ReadAllText(Name("new/file")));
    }

    [Fact]
    public void DamagedGzipFails()
    {
        var bytes = ZipUtil.GzipCompress(string.Concat(Enumerable.Range(0, 1000)));
        SaveLoad.SaveString(Name("file"), "old");
        Assert.ThrowsAny<Exception>(() => ZipUtil.GzipDecompress([1, 2, 3]));
        // Without the last 20 bytes both the trailer and the end of the data are missing.
        Assert.ThrowsAny<Exception>(() => ZipUtil.GzipDecompressToFile(Name("file"), bytes[..^20]));
        // A gzip stream ends with four bytes of checksum and four of length. The sixth byte from
        // the end belongs to the checksum, so the data unpacks completely and only the final
        // comparison can fail. The old file must survive that too.
        bytes[^6] ^= 1;
        Assert.ThrowsAny<Exception>(() => ZipUtil.GzipDecompressToFile(Name("file"), bytes));
        Assert.Equal("old", SaveLoad.Load(Name("file")));
        Assert.Equal("", ZipUtil.GzipDecompress(null));
        // A gzip header starts with two fixed bytes; one of them is not enough, and the check must
        // not read past the end.
        Assert.False(ZipUtil.SeemsToBeGzipContent([0x1F]));
    }

    [Fact]
    public void Digests()
    {
        Assert.Equal("D41D8CD98F00B204E9800998ECF8427E", Md5.CreateMd5(""));
        Assert.Equal("900150983CD24FB0D6963F7D28E17F72", Md5.CreateMd5("abc"));
        // The ASCII encoding replaces é by a question mark, so both digests are equal.
        Assert.Equal(Md5.CreateMd5("?"), Md5.CreateMd5Ascii("é"));
    }
}
