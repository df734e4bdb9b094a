/*
 * Runs a program as a traced child that stops before each listed call, so that its changes to one
 * folder can be counted, delayed, refused or cut off by a kill. The child puts a seccomp filter on
 * itself, which hands the listed calls to the tracer and lets all others run on. For each such
 * stop, Live asks ChangedFile which file is meant, and counts the call if that file lies in the
 * folder. The folder must be spelled as the program and /proc spell it, for the paths are compared
 * as text.
 */
#include "Killer.h"

#include <fcntl.h>
#include <linux/filter.h>
#include <linux/seccomp.h>
#include <signal.h>
#include <sys/prctl.h>
#include <sys/ptrace.h>
#include <sys/syscall.h>
#include <sys/uio.h>
#include <sys/user.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstddef>
#include <iostream>
#include <iterator>
#include <stdexcept>

namespace fs = std::filesystem;

namespace {

// What changes a file, with the arguments that tell which: an open file, a path, or a path below an open
// folder.
enum class Names { File, Path, PathAt };
// The argument is the index of the open file or the path. For PathAt, the open folder stands right
// before it and isn't looked at. Of a renaming, the old path counts.
struct Call {
    long number;
    Names names;
    int argument;
    // Only these can be refused on a full disk; the others are carried out even then.
    bool takesRoom = false;
};
constexpr Call calls[] = {
    {SYS_write, Names::File, 0, true},
    {SYS_pwrite64, Names::File, 0, true},
    {SYS_writev, Names::File, 0, true},
    {SYS_pwritev, Names::File, 0, true},
    {SYS_fallocate, Names::File, 0, true},
    {SYS_copy_file_range, Names::File, 2, true},
    {SYS_sendfile, Names::File, 0, true},
    {SYS_ftruncate, Names::File, 0},
    {SYS_truncate, Names::Path, 0},
    {SYS_renameat, Names::PathAt, 1},
    {SYS_renameat2, Names::PathAt, 1},
    {SYS_unlinkat, Names::PathAt, 1},
    {SYS_mkdirat, Names::PathAt, 1, true},
    {SYS_openat, Names::PathAt, 1},
    {SYS_fsync, Names::File, 0},
    {SYS_fdatasync, Names::File, 0},
#ifdef SYS_rename
    {SYS_rename, Names::Path, 0},
    {SYS_unlink, Names::Path, 0},
    {SYS_mkdir, Names::Path, 0},
    {SYS_rmdir, Names::Path, 0},
    {SYS_open, Names::Path, 0},
#endif
};

[[noreturn]] void BecomeTheProgram(const std::vector<std::string>& command, const fs::path& output) {
    int file = open(output.c_str(), O_WRONLY | O_CREAT | O_TRUNC, 0644);
    dup2(file, STDOUT_FILENO);
    dup2(file, STDERR_FILENO);
    std::vector<char*> words;
    for (auto& word : command) words.push_back(const_cast<char*>(word.c_str()));
    words.push_back(nullptr);

    std::vector<sock_filter> filter;
    filter.push_back(BPF_STMT(BPF_LD | BPF_W | BPF_ABS, offsetof(seccomp_data, nr)));
    // Each match jumps over the remaining comparisons and the ALLOW, to the TRACE at the end. With
    // 21 calls, the first jumps over 21 instructions and the last over 1. A jump has 8 bits, so
    // the table can't grow beyond 255 calls.
    for (size_t i = 0; i < std::size(calls); i++)
        filter.push_back(BPF_JUMP(BPF_JMP | BPF_JEQ | BPF_K, unsigned(calls[i].number),
                                  static_cast<unsigned char>(std::size(calls) - i), 0));
    filter.push_back(BPF_STMT(BPF_RET | BPF_K, SECCOMP_RET_ALLOW));
    filter.push_back(BPF_STMT(BPF_RET | BPF_K, SECCOMP_RET_TRACE));
    sock_fprog program{static_cast<unsigned short>(filter.size()), filter.data()};

    ptrace(PTRACE_TRACEME, 0, nullptr, nullptr);
    // Waits here until Live has set its options. Without a tracer that asked for seccomp stops,
    // the filtered calls would fail with ENOSYS.
    raise(SIGSTOP);
    // Without privileges, the kernel takes a filter only after NO_NEW_PRIVS. The filter stays in
    // force through execv and in new threads.
    if (prctl(PR_SET_NO_NEW_PRIVS, 1, 0, 0, 0) == 0 &&
        prctl(PR_SET_SECCOMP, SECCOMP_MODE_FILTER, &program) == 0)
        execv(words[0], words.data());
    _exit(127);
}

std::string TextOf(pid_t process, unsigned long long address) {
    std::string text(4096, '\0');
    iovec here{text.data(), text.size()};
    // A text may end right before memory that can't be read.
    size_t untilPageEnd = 4096 - address % 4096;
    // A read across processes can end early only between these pieces, not within one. At offset
    // 4000 of a page, the first takes 96 bytes, which still arrive if the next page can't be read.
    iovec there[] = {{reinterpret_cast<void*>(address), untilPageEnd},
                     {reinterpret_cast<void*>(address + untilPageEnd), 4096 - untilPageEnd}};
    if (process_vm_readv(process, &here, 1, there, 2, 0) < 0) return {};
    return text.c_str();
}

// The file that the process is about to change, empty when it only reads.
fs::path ChangedFile(pid_t process, const __ptrace_syscall_info& info) {
    for (auto& call : calls) {
        if (call.number != long(info.seccomp.nr)) continue;
        auto* arguments = info.seccomp.args;
        bool isOpen = call.number == SYS_openat;
#ifdef SYS_open
        isOpen = isOpen || call.number == SYS_open;
#endif
        // The flags follow the path in both calls. Opening without O_CREAT or O_TRUNC changes
        // nothing yet; the writes that come later count by themselves.
        if (isOpen && !(arguments[call.argument + 1] & (O_CREAT | O_TRUNC))) return {};
        if (call.names != Names::File) return TextOf(process, arguments[call.argument]);
        std::error_code error;
        return fs::read_symlink(
            "/proc/" + std::to_string(process) + "/fd/" + std::to_string(int(arguments[call.argument])),
            error);
    }
    return {};
}

// In place of the call, the program is told that there is no room.
void Refuse(pid_t thread, const __ptrace_syscall_info& info) {
    bool takesRoom = std::any_of(std::begin(calls), std::end(calls), [&](auto& call) {
        return call.takesRoom && call.number == long(info.seccomp.nr);
    });
    if (!takesRoom) return;
#ifdef __x86_64__
    user_regs_struct registers{};
    ptrace(PTRACE_GETREGS, thread, nullptr, &registers);
    // With -1 as its number, the kernel skips the call and leaves rax as the result, which the C
    // library turns into errno ENOSPC.
    registers.orig_rax = static_cast<unsigned long long>(-1);
    registers.rax = static_cast<unsigned long long>(-ENOSPC);
    ptrace(PTRACE_SETREGS, thread, nullptr, &registers);
#else
    throw std::runtime_error("on this kind of processor, nobody has tried to refuse a call yet");
#endif
}

}  // namespace

Life Live(const std::vector<std::string>& command, const fs::path& folder, const fs::path& output,
          int killBefore, FullDisk full) {
    Life life;
    std::cout.flush();
    pid_t program = fork();
    if (program == 0) BecomeTheProgram(command, output);
    int status = 0;
    waitpid(program, &status, 0);
    ptrace(PTRACE_SETOPTIONS, program, nullptr,
           PTRACE_O_TRACESECCOMP | PTRACE_O_TRACECLONE | PTRACE_O_TRACEFORK | PTRACE_O_TRACEVFORK |
               PTRACE_O_TRACEEXEC | PTRACE_O_EXITKILL);
    ptrace(PTRACE_CONT, program, nullptr, nullptr);
    while (true) {
        // Takes a stop of any thread or child process, __WALL also those made by clone. It would
        // take other children of the caller as well, so there mustn't be any.
        pid_t thread = waitpid(-1, &status, __WALL);
        if (thread < 0) break;
        if (WIFEXITED(status) || WIFSIGNALED(status)) {
            if (thread != program) continue;
            // As a shell tells it: a program ended by SIGSEGV, 11, gives 139.
            life.result = WIFEXITED(status) ? WEXITSTATUS(status) : 128 + WTERMSIG(status);
            break;
        }
        int event = status >> 16, signal = WSTOPSIG(status);
        if (event == PTRACE_EVENT_SECCOMP) {
            __ptrace_syscall_info info{};
            ptrace(PTRACE_GET_SYSCALL_INFO, thread, sizeof info, &info);
            auto file = ChangedFile(thread, info).string();
            if (file.starts_with(folder.string() + "/")) {
                // Counting starts at 1, so a killBefore of 0 never matches. Refused calls count
                // too.
                if (++life.changes == killBefore) {
                    life.wasKilled = true;
                    kill(program, SIGKILL);
                    continue;  // never let it go on
                }
                bool isWaitedFor = info.seccomp.nr == SYS_fsync || info.seccomp.nr == SYS_fdatasync;
                if (isWaitedFor) usleep(useconds_t(full.slowness) * 1000);
                // From 5 on with 14 changes, the calls 5 to 18 are refused. The default of 0 and 0
                // refuses none.
                if (life.changes >= full.from && life.changes < full.from + full.changes)
                    Refuse(thread, info);
            }
        }
        // New threads begin with a stop of their own; real signals are passed on.
        bool isOurs = event || signal == SIGTRAP || signal == SIGSTOP;
        ptrace(PTRACE_CONT, thread, nullptr, isOurs ? 0 : signal);
    }
    return life;
}
