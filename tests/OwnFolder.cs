using System.Runtime.CompilerServices;

/// <summary>Whatever tests and the programs that they start keep lies in a folder of theirs, not among the files of whoever plays on this machine.</summary>
static class OwnFolder
{
    [ModuleInitializer]
    internal static void Use()
    {
        var folder = Directory.CreateTempSubdirectory("kaln-tests-").FullName;
        Environment.SetEnvironmentVariable("KALN_FOLDER", folder);
        AppDomain.CurrentDomain.ProcessExit += (_, _) => Directory.Delete(folder, true);
    }
}
